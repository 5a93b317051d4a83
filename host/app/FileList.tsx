import type { VNode } from 'preact';
import { useRef } from 'preact/hooks';
import { NoticeBlock } from '../../src/shared/blocks/NoticeBlock';
import { ListEnd } from '../../src/shared/growingList';
import { openMenu } from '../../src/shared/menu/menuState';
import { useRowWindow } from '../../src/shared/windowedList/useRowWindow';
import { currentRoute, openVisit } from './currentRoute';
import { FileRow } from './FileRow';
import { nodeAt } from './fileRows';
import { ListBar } from './ListBar';
import { type FileSection, fileSections } from './listState';
import { newItemEntries } from './newItems';
import { fileTitle } from './routes';
import { moveByKey } from './rowKeys';
import { SearchField } from './SearchField';
import { SnapshotIcon } from './SnapshotIcon';
import { snapshot, vaultFilesError } from './snapshot';
import { findMoreNotes, foundNotes } from './wordSearch';

/** The first screen: what was opened last, and all files of the vault. */
export function FileList() {
  const drawn = useRef<{ readonly list: VNode; readonly isWaiting: boolean } | null>(null);
  const isWaiting = snapshot.value === null;
  // Under something that is open it rests: opening shouldn't wait for it. What moves while it waits for files must end.
  if (!currentRoute.value || drawn.current?.isWaiting !== isWaiting) drawn.current = { list: drawList(), isWaiting };
  return drawn.current.list;
}

function drawList() {
  return (
    <nav class="orvu-scroll phone-list" aria-label="Files" onKeyDown={moveByKey}>
      <ListBar
        title="Vault"
        icon={snapshot.value?.vaultIcon ?? 'folder-tree'}
        create={{ label: 'New', run: (button) => openMenu(button, newItemEntries(''), { align: 'end' }) }}
      >
        <SearchField />
      </ListBar>
      {notice() ?? <FileRows sections={fileSections.value} />}
      <FoundNotes />
    </nav>
  );
}

/** What stands in place of the rows when there are none. */
function notice() {
  const files = snapshot.value;
  const error = vaultFilesError.value;
  if (error !== null) {
    const retry = (
      <button type="button" class="orvu-btn" onClick={() => location.reload()}>
        Try again
      </button>
    );
    return <NoticeBlock icon="circle-alert" title="The files can't be read" body={error} actions={retry} />;
  }
  if (!files) return <WaitingRows />;
  if (files.root.length === 0) {
    return <NoticeBlock icon="notebook-pen" title="No files yet" body="What you write will stand here." />;
  }
  const isEmpty = fileSections.value.every(({ rows }) => rows.length === 0) && foundNotes.value?.total === 0;
  return isEmpty ? (
    <NoticeBlock icon="search-x" title="Nothing found" body="No file has a name like this, and no note these words." />
  ) : null;
}

/** Notes with the words that are looked for, each with the line in which they stand. */
function FoundNotes() {
  const { notes = [], total = 0 } = foundNotes.value ?? {};
  return (
    <section>
      {/* A screen reader reads out only what changes in an element that it knows. */}
      <div role="status">
        {total > 0 && <h2 class="phone-section-head">{total === 1 ? 'In a note' : `In ${total} notes`}</h2>}
      </div>
      {notes.map(({ path, line, position }) => (
        <div key={path} class="phone-row" style={{ '--depth': 0 }}>
          <button type="button" class="orvu-list-row" title={path} onClick={() => openAt(path, position)}>
            <SnapshotIcon value={nodeAt(snapshot.value?.root ?? [], path)?.i ?? 'file-text'} />
            <span class="orvu-row-label" dir="auto">
              {fileTitle(path)}
              {line && <span class="phone-found-line">{line}</span>}
            </span>
          </button>
        </div>
      ))}
      {notes.length < total && <ListEnd key={notes.length} onNear={findMoreNotes} />}
    </section>
  );
}

function openAt(path: string, position: number): void {
  const view = { scrollTop: 0, topPos: position, topOffset: 0, anchor: position, head: position };
  openVisit({ target: path, kind: 'note' }, position > 0 ? JSON.stringify(view) : undefined);
}

/** Widths of the bars, in percent. */
const waitingWidths = [38, 24, 31, 19, 34, 27];

function WaitingRows() {
  return (
    <div class="phone-waiting" aria-busy="true">
      {waitingWidths.map((width) => (
        <span key={width} class="orvu-skeleton" style={{ '--bar': `${width}%` }} />
      ))}
    </div>
  );
}

function FileRows({ sections }: { readonly sections: readonly FileSection[] }) {
  const counts = sections.map(({ rows }) => rows.length);
  const { root, slices } = useRowWindow(counts, false);
  return (
    <div ref={root}>
      {sections.map(({ title, rows }, index) => {
        const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[index] ?? {};
        return (
          <section key={title} data-orvu-win={index}>
            {title && (
              <h2 class="phone-section-head" data-orvu-win-lead>
                {title}
              </h2>
            )}
            {padTop > 0 && <div data-orvu-win-pad style={{ height: `${padTop}px` }} />}
            {rows.slice(first, first + count).map((row) => (
              <FileRow key={row.node.p} {...row} />
            ))}
            {padBottom > 0 && <div data-orvu-win-pad style={{ height: `${padBottom}px` }} />}
          </section>
        );
      })}
    </div>
  );
}
