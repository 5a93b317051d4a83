import { keepFocus } from '../../src/shared/controls/keepFocus';
import { Icon } from '../../src/shared/icons/Icon';
import { openVisit } from './openPlace';
import { copyLabel, fileTitle } from './places';
import { conflict, keepMine } from './saving';

/** Asks which of two versions of the open note shall stay. */
export function ConflictStrip() {
  const found = conflict.value;
  if (!found) return null;
  const { sidecar } = found;
  return (
    <div class="orvu-toast mod-warning" role="alert">
      <Icon name="triangle-alert" />
      <div>
        <p class="orvu-toast-title">Changed elsewhere</p>
        <p class="orvu-toast-body">
          The other version is kept as{' '}
          <button type="button" class="orvu-link-btn" onClick={() => openVisit({ target: sidecar, kind: 'note' })}>
            {copyLabel(sidecar) ?? fileTitle(sidecar)}
          </button>
        </p>
      </div>
      <button type="button" class="orvu-btn mod-sm" onMouseDown={keepFocus} onClick={keepMine}>
        Keep mine
      </button>
    </div>
  );
}
