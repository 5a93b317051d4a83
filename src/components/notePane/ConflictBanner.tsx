/*
 * Draws a warning in one of two wordings, depending on whether the other version has been kept as
 * a copy. It holds no state and changes no file: what follows a click is left to the callbacks it
 * is given.
 */
import type { OtherVersion } from '../../editor/autosave/keepMine';
import { keepFocus } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import { CopyLink } from './CopyLink';
import { FailureText } from './FailureText';

interface ConflictBannerProps {
  /**
   * Told apart by the presence of the key `copy` alone: with it there is a path to link to,
   * without it a `failure` to show.
   */
  readonly other: OtherVersion;
  /**
   * Runs when the link to the copy is opened, just before the copy opens in a new tab. Without a
   * copy nothing here calls it.
   */
  readonly onDismiss: () => void;
  readonly onKeepMine: () => void;
}

/** Tells that a file was changed in the same places elsewhere, and lets the user decide. */
export function ConflictBanner({ other, onDismiss, onKeepMine }: ConflictBannerProps) {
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
