import { computed } from '@preact/signals';
import { useMemo } from 'preact/hooks';
import type { VaultEntry } from '../../bridge/records/vault';
import { folderPathSet } from '../../bridge/vaultTree';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { Icon } from '../../shared/icons/Icon';
import { memoize } from '../../shared/memoize';
import { dirName } from '../../shared/pathParts';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { GridPadRow } from '../../shared/windowedList/WindowPad';
import { findTreeEntry, listFolderChildren } from '../../state/explorer/folderListing';
import { pinnedOf, unpinPath } from '../../state/explorer/layoutEntries';
import { newNote } from '../../state/files/createFiles';
import { preferences } from '../../state/settings/preferences';
import { ItemRow } from './ItemRow';

/** The day alone, in numbers, as the device writes it. */
const folderItemDateFormat = new Intl.DateTimeFormat();

/** A folder is as new as the newest thing in it. Kept, since rows are drawn again while the list scrolls. */
const newestTime = memoize(
  ({ children = [], mtime_ms }: VaultEntry): number =>
    children.reduce((most, child) => Math.max(most, newestTime(child)), mtime_ms),
  new WeakMap(),
);

/** Drawn once: of the rows in view, all but a few stay from one frame of scrolling to the next. */
function ListedRow({ entry }: { readonly entry: VaultEntry }) {
  return useMemo(() => {
    const time = newestTime(entry);
    return (
      <ItemRow path={entry.path} entry={entry}>
        {time > 0 && <span class="orvu-tnum">{folderItemDateFormat.format(time)}</span>}
      </ItemRow>
    );
  }, [entry]);
}

function ItemsHead({ icon, title, count }: { readonly icon: string; readonly title: string; readonly count: number }) {
  return (
    <div class="orvu-items-head">
      <Icon name={icon} />
      {title}
      <span class="orvu-badge mod-count orvu-tnum">{count}</span>
    </div>
  );
}

function PinnedItems({ dir }: { readonly dir: string }) {
  // What was deleted elsewhere is forgotten only by those who saw it go.
  const pins = preferences.value.folderPins ? pinnedOf(dir).filter(findTreeEntry) : [];
  if (pins.length === 0) return null;
  return (
    <section class="orvu-items">
      <ItemsHead icon="pin" title="Pinned" count={pins.length} />
      {pins.map((path) => (
        <ItemRow
          key={path}
          path={path}
          entry={findTreeEntry(path)}
          moreEntries={['sep', { label: 'Unpin from this folder', icon: 'pin-off', run: () => unpinPath(dir, path) }]}
        >
          <span class="orvu-path">{dirName(path) || '/'}</span>
        </ItemRow>
      ))}
    </section>
  );
}

function ListedItems({ items }: { readonly items: readonly VaultEntry[] }) {
  const { root, slices } = useRowWindow([items.length], false);
  const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[0] ?? {};
  return (
    <div ref={root}>
      <div data-orvu-win={0}>
        <GridPadRow height={padTop} />
        {items.slice(first, first + count).map((entry) => (
          <ListedRow key={entry.path} entry={entry} />
        ))}
        <GridPadRow height={padBottom} />
      </div>
    </div>
  );
}

/** What stands under a folder's own note: what is pinned there, what it holds, and the way to a new note. */
export function FolderItems({ dir }: { readonly dir: string }) {
  // Nothing is made in it then: that would bring back the folder beside the one that it is called now.
  if (!folderPathSet.value.has(dir)) {
    return <NoticeBlock icon="file-x" title="This folder is gone" body="It was renamed, moved or deleted." />;
  }
  return <FolderLists dir={dir} />;
}

function FolderLists({ dir }: { readonly dir: string }) {
  const items = useMemo(() => computed(() => listFolderChildren(dir, findTreeEntry(dir)?.children ?? [])), [dir]).value;
  return (
    <>
      <PinnedItems dir={dir} />
      <section class="orvu-items">
        <ItemsHead icon="list" title="Items" count={items.length} />
        {items.length === 0 && <p class="orvu-items-empty">Nothing in this folder yet.</p>}
        <ListedItems items={items} />
        <button type="button" class="orvu-list-row mod-new" onClick={() => newNote(dir, 'Untitled')}>
          <Icon name="plus" />
          <span class="orvu-row-label">New item</span>
        </button>
      </section>
    </>
  );
}
