import { IconButton } from '../../src/shared/controls/IconButton';
import { Icon } from '../../src/shared/icons/Icon';
import { openMenu } from '../../src/shared/menu/menuState';
import { fileExtensionOf } from '../../src/shared/pathParts';
import { openVisit } from './currentRoute';
import type { FileRow as Row } from './fileRows';
import { itemMenu } from './itemMenu';
import { toggleFolder } from './listState';
import { newItemEntries } from './newItems';
import { PeopleAt } from './PeopleAt';
import { copyLabel, fileTitle, originalTitle } from './routes';
import { SnapshotIcon } from './SnapshotIcon';
import { snapshot } from './snapshot';

/** A file or a folder. The row opens it, a long press its menu; the chevron of a folder in the tree shows what it holds, in place. */
export function FileRow({ node, depth, isOpen, folder }: Row) {
  const { p: path, n: name, d: isFolder, k: kind, i: icon, io: openIcon = icon, fn: folderNote } = node;
  const hasBadge = snapshot.value?.badges && !isFolder && kind !== 'md' && fileTitle(name) !== name;
  const aside = copyLabel(name) ?? folder ?? (hasBadge && fileExtensionOf(name));
  return (
    <div class="phone-row" style={{ '--depth': depth }}>
      <button
        type="button"
        class="orvu-list-row"
        title={name}
        onContextMenu={(event) => {
          event.preventDefault();
          openMenu({ x: event.clientX, y: event.clientY }, itemMenu(node));
        }}
        onClick={() => openVisit({ target: path, kind: isFolder ? 'folder' : 'note' })}
      >
        <SnapshotIcon value={isOpen ? openIcon : icon} />
        <span class="orvu-row-label" dir="auto">
          {isFolder ? name : originalTitle(name)}
          {folderNote && <Icon name="file-text" size={12} class="phone-folder-note" />}
        </span>
        {aside && <span class="orvu-path">{aside}</span>}
        <PeopleAt path={path} withInside={isFolder && !isOpen} />
      </button>
      {isOpen && (
        <IconButton
          icon="plus"
          label={`New in ${name}`}
          size={16}
          onClick={({ currentTarget }) =>
            currentTarget instanceof Element && openMenu(currentTarget, newItemEntries(path), { align: 'end' })
          }
        />
      )}
      {isFolder && folder === undefined && (
        <button
          type="button"
          class="phone-chevron"
          aria-label={`Files in ${name}`}
          aria-expanded={isOpen}
          onClick={() => toggleFolder(path)}
        >
          <Icon name="chevron-right" />
        </button>
      )}
    </div>
  );
}
