/*
 * Draws an icon and the base name for a file, the fallback of the other card bodies when they
 * can't show its content.
 */
import { Icon } from '../../shared/icons/Icon';
import { baseName } from '../../shared/pathParts';
import { fileIconOf } from '../../state/explorer/fileIcons';

/** A file that has no preview. */
export function CardFileChip({ path }: { readonly path: string }) {
  return (
    <div class="orvu-canvas-card-body orvu-canvas-file-chip">
      <Icon name={fileIconOf(path)} size={24} />
      <span>{baseName(path)}</span>
    </div>
  );
}
