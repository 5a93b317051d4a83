import { keepFocus } from '../../shared/controls/keepFocus';
import { Icon } from '../../shared/icons/Icon';
import { ConflictBanner } from './ConflictBanner';
import { CopyLink } from './CopyLink';
import { FailureText } from './FailureText';
import { type FileEditor, resolveWithMine, saveAgain } from './openFileEditor';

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
  return (
    <div class="orvu-toast mod-warning orvu-saving-notice" role="status">
      <Icon name="triangle-alert" />
      <div>
        <p class="orvu-toast-title">Not saved</p>
        <p class="orvu-toast-body">
          <FailureText text={trouble.reason} />
          <br />
          {trouble.copy ? (
            <>
              Meanwhile your text is in <CopyLink path={trouble.copy} />
            </>
          ) : (
            'Keep this page open: your text is only here'
          )}
        </p>
      </div>
      <button
        type="button"
        class="orvu-btn mod-sm mod-primary"
        onMouseDown={keepFocus}
        onClick={() => saveAgain(editor)}
      >
        Save again
      </button>
    </div>
  );
}
