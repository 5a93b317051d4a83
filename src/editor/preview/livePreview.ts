import { syntaxTree } from '@codemirror/language';
import { type Extension, Prec, StateEffect } from '@codemirror/state';
import { Decoration, EditorView, type PluginValue, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import type { LinkNavigation } from '../../state/followNoteLink';
import { foldField } from '../fold/foldField';
import { noticeWriter, showsSource } from '../text/showsSource';
import { keepHiddenBeginning } from '../title/keepHiddenBeginning';
import { keepPropertiesClosed } from '../title/keepPropertiesClosed';
import { titleField } from '../title/titleField';
import { caretBesideMarks } from './caretBesideMarks';
import { buildPreviewDecorations, type PreviewDecorations } from './previewPass';
import { linksByKey, openCalloutMenu, pressText } from './previewPointer';
import { hasRevisionEffect } from './revisionEffect';

/** What the preview of a note has to know of the note and its place. */
export interface PreviewOptions {
  /** The note's own path. */
  readonly path: string;
  /** The file that a link text leads to, or null. */
  readonly resolve: (target: string) => string | null;
  readonly onNavigate: (target: string, navigation: LinkNavigation) => void;
}

/** Asks for the source of the selected lines, after a mouse was let go. */
const livePreviewRefresh = StateEffect.define<null>();

class LivePreview implements PluginValue {
  decorations: PreviewDecorations;
  isTouch = false;
  /** Somebody is selecting with the mouse: lines that changed now would move the text from under it. */
  private dragging = false;
  private readonly page: Document;

  constructor(
    private readonly view: EditorView,
    private readonly options: PreviewOptions,
  ) {
    this.decorations = buildPreviewDecorations(view, options);
    this.page = view.dom.ownerDocument;
    this.page.addEventListener('mouseup', this.endDrag);
  }

  update(update: ViewUpdate): void {
    const { view, docChanged, focusChanged, selectionSet, transactions } = update;
    if (docChanged || focusChanged) this.dragging = false;
    const isRefresh = transactions.some((tr) => tr.effects.some((effect) => effect.is(livePreviewRefresh)));
    // Other files have changed: a link may lead somewhere now.
    const isStale = changesText(update) || hasRevisionEffect(transactions);
    if (!isStale && (this.dragging || !(selectionSet || isRefresh))) return;
    const writtenAt = docChanged ? view.state.selection.main.head : -1;
    this.decorations = buildPreviewDecorations(view, this.options, writtenAt);
  }

  destroy(): void {
    this.page.removeEventListener('mouseup', this.endDrag);
  }

  press(event: MouseEvent): boolean {
    if (event.button > 1) return false;
    if (pressText(this.view, event, this.decorations.atoms, this.options)) return true;
    // A finger sets the caret without the editor, which learns of it later. Nothing may happen to the text until then.
    this.dragging = event.button === 0 && !this.isTouch;
    return false;
  }

  private readonly endDrag = (): void => {
    if (!this.dragging) return;
    this.dragging = false;
    this.view.dispatch({ effects: livePreviewRefresh.of(null) });
  };
}

/** Whether more than the selection has changed. */
function changesText({ docChanged, viewportChanged, startState, state }: ViewUpdate): boolean {
  return (
    docChanged ||
    viewportChanged ||
    syntaxTree(startState) !== syntaxTree(state) ||
    showsSource(startState) !== showsSource(state) ||
    startState.readOnly !== state.readOnly ||
    startState.field(foldField, false) !== state.field(foldField, false)
  );
}

/** Shows a note as it reads, and the source of each line that the selection touches. Comes before the widgets. */
export function livePreviewDecorations(options: PreviewOptions): Extension {
  let open: LivePreview | null = null;
  const start = (view: EditorView) => {
    open = new LivePreview(view, options);
    return open;
  };
  const plugin = ViewPlugin.define(start, {
    eventHandlers: {
      pointerdown({ pointerType }) {
        this.isTouch = pointerType === 'touch';
      },
      mousedown(event) {
        return this.press(event);
      },
      contextmenu: openCalloutMenu,
    },
    provide: (preview) => {
      const shown = (view: EditorView) => view.plugin(preview)?.decorations;
      return [
        // Where a whole construct is drawn, that comes first, and no mark of its source is left over it.
        Prec.lowest(EditorView.decorations.of((view) => shown(view)?.deco ?? Decoration.none)),
        EditorView.atomicRanges.of((view) => shown(view)?.atoms ?? Decoration.none),
      ];
    },
  });
  // For the order of the transaction filters among these, see `noteExtensions`.
  return [
    noticeWriter,
    titleField,
    keepHiddenBeginning,
    keepPropertiesClosed,
    foldField,
    caretBesideMarks(() => open?.decorations.atoms ?? Decoration.none),
    Prec.high(linksByKey(options)),
    plugin,
  ];
}
