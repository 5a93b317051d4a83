import type { OtherVersion } from '../../editor/autosave/keepMine';
import { keepFocus } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import { CopyLink } from './CopyLink';
import { FailureText } from './FailureText';
import { type FileEditor, resolveWithMine, saveAgain } from './openFileEditor';

interface ConflictBannerProps {
  readonly other: OtherVersion;
  readonly onDismiss: () => void;
  readonly onKeepMine: () => void;
}

/** Tells that a file was changed in the same places elsewhere, and lets the user decide. */
function ConflictBanner({ other, onDismiss, onKeepMine }: ConflictBannerProps) {
  return (
    <div class="orvu-toast mod-warning orvu-saving-notice" role="status">
      <Icon name="triangle-alert" />
      <div>
        <p class="orvu-toast-title">Saved elsewhere while you were editing</p>
        <p class="orvu-toast-body">
          Your version is still here and the file on disk was left untouched.{' '}
          {'copy' in other ? (
            <>
              The other version is kept in <CopyLink path={other.copy} onOpen={onDismiss} />.
            </>
          ) : (
            <>
              There is no copy of the other version yet. “Keep mine” makes one first.{' '}
              <FailureText text={other.failure} />
            </>
          )}
        </p>
      </div>
      <button type="button" class="orvu-btn mod-sm mod-primary" onMouseDown={keepFocus} onClick={onKeepMine}>
        Keep mine
      </button>
    </div>
  );
}

interface SavingNoticeProps {
  readonly editor: FileEditor;
  /** Whether the host was told of the conflict and lets the user decide. It only is when there is a copy to tell of. */
  readonly hostTellsConflicts?: boolean;
}

/** Stands over a text that is not on the disk as its user thinks it is, with the way on. */
export function SavingNotice({ editor, hostTellsConflicts = false }: SavingNoticeProps) {
  const other = editor.other.value;
  const trouble = editor.trouble.value;
  if (other && !(hostTellsConflicts && 'copy' in other)) {
    const dismiss = () => {
      editor.other.value = null;
    };
    return <ConflictBanner other={other} onDismiss={dismiss} onKeepMine={() => resolveWithMine(editor)} />;
  }
  if (trouble === null) return null;
  return <UnsavedNotice {...trouble} onSaveAgain={() => saveAgain(editor)} />;
}

interface UnsavedNoticeProps {
  readonly reason: string;
  /** Where the text is meanwhile, if anywhere. */
  readonly copy: string | null;
  /** What could not be saved. */
  readonly noun?: 'text' | 'work';
  readonly onSaveAgain: () => void;
}

/** Tells why something isn't saved, where it is instead, and tries again. */
export function UnsavedNotice({ reason, copy, noun = 'text', onSaveAgain }: UnsavedNoticeProps) {
  return (
    <div class="orvu-toast mod-warning orvu-saving-notice" role="status">
      <Icon name="triangle-alert" />
      <div>
        <p class="orvu-toast-title">Not saved</p>
        <p class="orvu-toast-body">
          <FailureText text={reason} />
          <br />
          {copy ? (
            <>
              Meanwhile your {noun} is in <CopyLink path={copy} />
            </>
          ) : (
            `Keep this page open: your ${noun} is only here`
          )}
        </p>
      </div>
      <button type="button" class="orvu-btn mod-sm mod-primary" onMouseDown={keepFocus} onClick={onSaveAgain}>
        Save again
      </button>
    </div>
  );
}
