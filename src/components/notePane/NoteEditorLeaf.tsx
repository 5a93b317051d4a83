import { untracked, useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { useFinishedFields } from '../../shared/controls/finishOpenField';
import { whenIdle } from '../../shared/whenIdle';
import { folderNoteOf } from '../../state/explorer/folderListing';
import { leaves } from '../../state/leaves';
import { quickSwitcherState } from '../../state/quickSwitcher/quickSwitcher';
import { pageLookAttrs, pageLookFor } from '../../state/vault/pageLooks';
import { InlineTitle } from '../noteHeader/InlineTitle';
import { NoteCover, shownCover } from '../noteHeader/NoteCover';
import { NoteTop } from '../noteHeader/NoteTop';
import { PropertiesPanel } from '../properties/PropertiesPanel';
import { loadDesignComponents } from './loadDesignComponents';
import { NoteParts, scrollerAttributes } from './noteParts';
import { noteWidth } from './noteWidth';
import type { FileEditor } from './openFileEditor';
import { isLeafEditable, openNoteEditor } from './openNoteEditor';
import { ReadError } from './ReadError';
import { SavingNotice } from './SavingNotice';
import { useTextEditor } from './useTextEditor';

interface NoteEditorLeafProps {
  readonly leafId: string;
  readonly path: string;
  /** Given for the page of a folder: `path` is the folder's own note then, which need not be there yet. */
  readonly folder?: string;
  /** What `viewState` answered when the note was left. */
  readonly initialView?: unknown;
  /**
   * For a note inside another screen, such as a meeting. It adds the icon bar, the title, the format toolbar and peeks
   * at links; the page remembers its own scrolling, and settles conflicts itself instead of leaving them to the host.
   */
  readonly fullHead?: boolean;
  /** Whether the editor takes the focus when it opens. */
  readonly focusable?: boolean;
  /** Where the caret stands then, in this text. */
  readonly caretAt?: (text: string) => number;
  /** Stand first in the page, under the text, and behind the page in what scrolls. */
  readonly top?: ComponentChildren;
  readonly below?: ComponentChildren;
  readonly aside?: ComponentChildren;
}

/** The page of a note: its cover, its properties, and its text to read or to write on. */
export function NoteEditorLeaf(props: NoteEditorLeafProps) {
  const { leafId, path, folder, initialView, fullHead = false, focusable = false, caretAt, top, below, aside } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const editor = useSignal<FileEditor | null>(null);
  const isDir = folder !== undefined;
  // Told once: the page must not move when the first words are saved.
  const [beginsWithItems] = useState(() => isDir && untracked(() => folderNoteOf(folder)) === null);
  const open = useCallback(
    (notePath: string) => {
      if (!scroller.current || !body.current) return () => {};
      const opened = openNoteEditor({
        leafId,
        path: notePath,
        isFolderPage: isDir,
        fullHead,
        initialView,
        scroller: scroller.current,
        parent: body.current,
      });
      editor.value = opened;
      return () => {
        editor.value = null;
        opened.close();
      };
    },
    [leafId, isDir, fullHead, initialView],
  );
  useFinishedFields(scroller);
  const { failure, retry } = useTextEditor(path, editor, open);
  // Preact runs effects before the first paint where a component is drawn twice, and this one asks the host.
  useEffect(() => {
    const load = () => void loadDesignComponents(editor.peek()?.handle.view.state.sliceDoc());
    return whenIdle(load, { timeout: 100 });
  }, []);
  const view = editor.value?.handle.view ?? null;
  useLayoutEffect(() => {
    if (!view || !focusable || quickSwitcherState.peek()) return;
    if (caretAt) view.dispatch({ selection: { anchor: caretAt(view.state.sliceDoc()) }, scrollIntoView: true });
    view.focus();
  }, [view, focusable, caretAt]);

  const page = { path: folder ?? path, isDir, notePath: path };
  return (
    <div class="orvu-leaf">
      <div
        ref={scroller}
        class="orvu-note-scroll"
        data-orvu-path={path}
        data-orvu-mode={leaves.value.get(leafId)?.mode ?? 'live'}
        data-cover={String(shownCover(page.path, isDir) !== null)}
        data-aside={aside ? 'true' : undefined}
        {...scrollerAttributes(page)}
      >
        <NoteParts slot="scroller" {...page} />
        <NoteCover path={page.path} isDir={isDir} />
        <article
          class={classNames('orvu-note', beginsWithItems && 'mod-items')}
          data-width={noteWidth(path, folder)}
          {...pageLookAttrs(pageLookFor(path))}
        >
          {top}
          {fullHead ? (
            <>
              <NoteTop path={page.path} isDir={isDir} />
              <NoteParts slot="aboveTitle" {...page} />
              <InlineTitle
                path={path}
                page={page.path}
                view={view}
                isDir={isDir}
                editable={isLeafEditable(leafId, path)}
              />
            </>
          ) : (
            <NoteParts slot="aboveText" {...page} />
          )}
          {failure === null && (
            <PropertiesPanel
              path={path}
              variant="note"
              ignorePlacement={Boolean(aside)}
              startsFolded={Boolean(aside)}
              editable={isLeafEditable(leafId, path)}
            />
          )}
          {editor.value && <SavingNotice editor={editor.value} hostTellsConflicts={!fullHead} />}
          {failure !== null && <ReadError failure={failure} onRetry={retry} />}
          <div ref={body} class="orvu-note-body" />
          {below}
        </article>
        {aside}
      </div>
      {fullHead && <div class="orvu-scroll-pos" aria-hidden="true" />}
    </div>
  );
}

/** The page of a note with its full head, for a note inside another screen. */
export function WorkspaceNoteLeaf(props: Omit<NoteEditorLeafProps, 'fullHead'>) {
  return <NoteEditorLeaf {...props} fullHead />;
}
