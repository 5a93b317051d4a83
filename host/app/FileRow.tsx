import { IconButton } from '../../src/shared/controls/IconButton';
import { Icon } from '../../src/shared/icons/Icon';
import { openMenu } from '../../src/shared/menu/menuState';
import type { FileRow as Row } from './fileRows';
import { toggleFolder } from './listState';
import { makeNote } from './newNote';
import { openVisit } from './openPlace';
import { copyLabel, originalTitle } from './places';

export function FileRow({ node, depth, isOpen, folder }: Row) {
  const { p: path, n: name, d: isFolder, i: icon, io: openIcon = icon } = node;
  const aside = copyLabel(name) ?? folder;
  const press = () => (isFolder ? toggleFolder(path) : openVisit({ target: path, kind: 'note' }));
  return (
    <div class="phone-row" style={{ '--depth': depth }}>
      <button
        type="button"
        class="orvu-list-row"
        title={name}
        aria-expanded={isFolder ? isOpen : undefined}
        onClick={press}
      >
        <Icon name={isOpen ? openIcon : icon} />
        <span class="orvu-row-label" dir="auto">
          {isFolder ? name : originalTitle(name)}
        </span>
        {aside && <span class="orvu-path">{aside}</span>}
        {isFolder && <Icon name="chevron-right" class="phone-chevron" />}
      </button>
      {isOpen && (
        <IconButton
          icon="ellipsis"
          label={`More for ${name}`}
          size={16}
          onClick={({ currentTarget }) => currentTarget instanceof Element && openFolderMenu(currentTarget, path)}
        />
      )}
    </div>
  );
}

function openFolderMenu(button: Element, path: string): void {
  openMenu(
    button,
    [
      { label: 'Open folder', icon: 'folder-open', run: () => openVisit({ target: path, kind: 'folder' }) },
      { label: 'New note', icon: 'file-plus', run: () => void makeNote(path) },
    ],
    { align: 'end' },
  );
}
