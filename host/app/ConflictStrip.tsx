import { keepFocus } from '../../src/shared/focus';
import { Icon } from '../../src/shared/icons/Icon';
import { openFile, openVisit } from './currentRoute';
import { ownCopy } from './ownCopies';
import { copyLabel, fileTitle } from './routes';
import { conflict, keepMine, unsavedPath } from './saving';

/**
 * Stands above a file that has two versions: while they are in conflict, and while the user's own lies in a copy. Of a text
 * that can't be saved right now, the page tells itself.
 */
export function ConflictStrip() {
  if (conflict.value) return <Choice sidecar={conflict.value.sidecar} />;
  const isToldByPage = unsavedPath.value !== null && unsavedPath.value === openFile.value;
  return ownCopy.value === null || isToldByPage ? null : <OwnCopy path={ownCopy.value} />;
}

function Choice({ sidecar }: { readonly sidecar: string }) {
  return (
    <div class="orvu-toast mod-warning" role="alert">
      <Icon name="triangle-alert" />
      <div>
        <p class="orvu-toast-title">Changed elsewhere</p>
        <p class="orvu-toast-body">
          <button type="button" class="orvu-link-btn" onClick={() => openCopy(sidecar)}>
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

function OwnCopy({ path }: { readonly path: string }) {
  return (
    <div class="orvu-toast mod-warning" role="status">
      <Icon name="copy" />
      <div>
        <p class="orvu-toast-title">Your text is kept in a copy</p>
        <p class="orvu-toast-body">
          <button type="button" class="orvu-link-btn" onClick={() => openCopy(path)}>
            {copyLabel(path)}
          </button>
        </p>
      </div>
      <button type="button" class="orvu-btn mod-sm" onClick={() => openCopy(path)}>
        Open
      </button>
    </div>
  );
}

function openCopy(path: string): void {
  openVisit({ target: path, kind: 'note' });
}
