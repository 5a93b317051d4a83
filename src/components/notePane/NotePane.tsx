import { useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useCallback, useEffect, useRef } from 'preact/hooks';
import { leaves } from '../../state/leaves';
import { loadDesignComponents } from './loadDesignComponents';
import { noteWidth } from './noteWidth';
import type { FileEditor } from './openFileEditor';
import { openNoteEditor } from './openNoteEditor';
import { PropertiesLine } from './PropertiesLine';
import { ReadError } from './ReadError';
import { SavingNotice } from './SavingNotice';
import { useTextEditor } from './useTextEditor';

interface NotePaneProps {
  readonly leafId: string;
  readonly path: string;
  /** Given for the page of a folder: `path` is the folder's own note then, which need not be there yet. */
  readonly folder?: string;
  /** What `viewState` answered when the note was left. */
  readonly initialView: unknown;
  /** Stands under the text. */
  readonly below?: ComponentChildren;
}

/** The page of a note, with its text to read or to write on. */
export function NotePane({ leafId, path, folder, initialView, below }: NotePaneProps) {
  const scroller = useRef<HTMLDivElement>(null);
  const body = useRef<HTMLDivElement>(null);
  const editor = useSignal<FileEditor | null>(null);
  const isFolderPage = folder !== undefined;
  const open = useCallback(() => {
    if (!scroller.current || !body.current) return () => {};
    const opened = openNoteEditor({
      leafId,
      path,
      isFolderPage,
      initialView,
      scroller: scroller.current,
      parent: body.current,
    });
    editor.value = opened;
    return () => {
      editor.value = null;
      opened.close();
    };
  }, [leafId, path, isFolderPage, initialView]);
  const { failure, retry } = useTextEditor(path, open);
  useEffect(loadDesignComponents, []);

  return (
    <div class="orvu-leaf">
      <div
        ref={scroller}
        class="orvu-note-scroll"
        data-orvu-path={path}
        data-orvu-mode={leaves.value.get(leafId)?.mode ?? 'live'}
        data-cover="false"
      >
        <article class="orvu-note" data-width={noteWidth.value}>
          {editor.value && <SavingNotice editor={editor.value} hostTellsConflicts />}
          {failure !== null && <ReadError failure={failure} inNote onRetry={retry} />}
          {editor.value && <PropertiesLine view={editor.value.handle.view} />}
          <div ref={body} class="orvu-note-body" />
          {below}
        </article>
      </div>
    </div>
  );
}
