import type { ComponentChildren } from 'preact';
import { stripNoteExtension } from '../../bridge/noteNames';
import type { VaultEntry } from '../../bridge/records/vault';
import { Icon } from '../../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { baseName } from '../../shared/pathParts';
import { treeIcon } from '../../state/explorer/treeIcon';
import { openNote } from '../../state/navigate';
import { fileMenu } from '../fileMenus/fileMenu';
import { folderMenu } from '../fileMenus/folderMenu';

interface ItemRowProps {
  readonly path: string;
  /** Null for a path that is no longer in the vault. */
  readonly entry: VaultEntry | null;
  /** Stands at the end of the row's menu. */
  readonly moreEntries?: readonly MenuEntry[];
  /** Stands at the end of the row. */
  readonly children: ComponentChildren;
}

/** A file or folder on a folder's page. A tap opens it, a long press its menu. */
export function ItemRow({ path, entry, moreEntries = [], children }: ItemRowProps) {
  const label = entry?.is_dir ? entry.name : stripNoteExtension(baseName(path));
  const showMenu = (event: MouseEvent) => {
    event.preventDefault();
    openMenu({ x: event.clientX, y: event.clientY }, [
      ...(entry?.is_dir ? folderMenu : fileMenu)(path),
      ...moreEntries,
    ]);
  };
  return (
    <button type="button" class="orvu-list-row" title={path} onClick={() => openNote(path)} onContextMenu={showMenu}>
      <Icon name={entry ? treeIcon(entry) : 'circle-alert'} class="orvu-type-icon" />
      <span class="orvu-row-label" dir="auto">
        {label}
      </span>
      {children}
    </button>
  );
}
