import type { Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { type ReadonlySignal, signal } from '@preact/signals';
import { stylerExtension } from '../../editor/format/FormatToolbar';
import { formatStateListener } from '../../editor/format/formatState';
import { editorHoverPreview } from '../../editor/noteEditor/hoverPreview';
import type { EditedFile } from '../../editor/noteEditor/noteExtensions';
import { noteScrollMemory, saveScrollPosition } from '../../editor/noteEditor/scrollMemory';
import { titleCompartment } from '../../editor/title/titleField';
import { preferences } from '../../state/settings/preferences';

/** What the editor of a page with the full head has beyond any other note's. */
export function notePageExtensions(file: EditedFile): Extension {
  return [
    stylerExtension({ enabled: () => preferences.peek().inlineStyler }),
    formatStateListener(),
    editorHoverPreview(),
    titleCompartment.of([]),
    EditorView.updateListener.of(({ selectionSet, state }) => {
      if (!selectionSet) return;
      const { anchor, head } = state.selection.main;
      noteScrollMemory.set(file.path, {
        scrollTop: 0,
        topPos: 0,
        topOffset: 0,
        ...noteScrollMemory.get(file.path),
        anchor,
        head,
      });
    }),
  ];
}

/** Remembers where a note is scrolled to, at most once a frame, until the answered function is called. */
export function rememberScrolling(path: ReadonlySignal<string>, scroller: HTMLElement, view: EditorView): () => void {
  let frame = 0;
  const onScroll = () => {
    frame ||= requestAnimationFrame(() => {
      frame = 0;
      saveScrollPosition(path.peek(), scroller, view);
    });
  };
  scroller.addEventListener('scroll', onScroll, { passive: true });
  return () => {
    cancelAnimationFrame(frame);
    scroller.removeEventListener('scroll', onScroll);
  };
}

const noteLeafEditors = signal<ReadonlyMap<string, EditorView>>(new Map());

/** The editor of a leaf that shows the full head, for the screen around it to write into. Follows opening and closing. */
export function noteLeafEditorView(leafId: string): EditorView | null {
  return noteLeafEditors.value.get(leafId) ?? null;
}

/** Lists an editor under its leaf until the answered function is called. */
export function addLeafEditor(leafId: string, view: EditorView): () => void {
  noteLeafEditors.value = new Map(noteLeafEditors.peek()).set(leafId, view);
  return () => {
    noteLeafEditors.value = new Map([...noteLeafEditors.peek()].filter(([, other]) => other !== view));
  };
}
