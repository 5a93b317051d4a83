/*
 * Turns the inline constructs that `read` finds in the visible blocks into decorations: a widget
 * replaces a construct until the selection touches it, and then the source shows. Pictures are the
 * exception: a drawing may stay near the source, and the line may keep its old height so that the
 * text below doesn't jump. `update` first drops or moves what is remembered, then `draw` builds
 * the decorations anew from it. The editor gets the result twice, for drawing and as ranges that
 * the caret crosses in one step.
 */
import { syntaxTree } from '@codemirror/language';
import { type EditorState, type Extension, Prec, type Range } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { markdownNodeNames } from '../dialect/nodeNames';
import { hasRevisionEffect } from '../preview/revisionEffect';
import { showsSource } from '../text/showsSource';
import { refreshBlockWidgets } from './BlockWidgetHost';
import { GuardedWidget } from './GuardedWidget';
import { registerPreviewView, unregisterPreviewView } from './previewRevisions';
import { blocksFrom } from './readBlocks';
import { type ReadWidgets, selectionTouches, type WidgetSpec } from './scanWidgets';

/** These may be higher than a line of text. */
const pictures = new Set<string>(['Image', markdownNodeNames.embed]);

interface PictureSource {
  readonly source: string;
  /** Where the picture is drawn meanwhile: one that was just put in behind its source, others in the height that is left. */
  readonly drawn: 'behind' | 'below' | null;
}

const currentTaskLine = Decoration.line({ class: 'orvu-w-task-current' });

/** Made once: CodeMirror keeps each theme for good, and has the whole page styled anew for it. */
const heldLineTheme = EditorView.baseTheme({
  '.cm-line.orvu-w-held': { boxSizing: 'border-box', minHeight: 'var(--held)' },
});

/** Draws constructs within lines, for the part of a note that is in sight. */
export function inlineWidgets(read: ReadWidgets): Extension {
  class InlineWidgets {
    decorations: DecorationSet = Decoration.none;
    /** Lines whose picture has made room for its source, with the height that they had. By their start. */
    private heldLines: ReadonlyMap<number, number> = new Map();
    /** Sources that are shown of pictures, by their start. */
    private sources: ReadonlyMap<number, PictureSource> = new Map();
    /**
     * Kept by spec, so a redraw reuses a widget as long as `read` answers with the same object.
     * Weak, so that entries can go with their specs.
     */
    private known = new WeakMap<WidgetSpec, Decoration>();
    /**
     * Null is a remembered answer too: this spec has no tail.
     */
    private tails = new WeakMap<WidgetSpec, Decoration | null>();

    constructor(private readonly view: EditorView) {
      registerPreviewView(view);
      this.draw();
    }

    update(update: ViewUpdate): void {
      const { state, startState, transactions, docChanged, viewportChanged, selectionSet, changes } = update;
      const isRevised = hasRevisionEffect(transactions) || isEditable(state) !== isEditable(startState);
      if (isRevised) {
        this.known = new WeakMap();
        this.tails = new WeakMap();
        refreshBlockWidgets(this.view);
      }
      if (docChanged) {
        // Bound to the left: three letters typed at line start 10 leave the key at 10, which is
        // still the start of that line. With 1 it would become 13, and `draw` would no longer find
        // it.
        const moved = <T>(byStart: ReadonlyMap<number, T>) =>
          new Map([...byStart].map(([from, value]) => [changes.mapPos(from, -1), value]));
        this.heldLines = moved(this.heldLines);
        this.sources = moved(this.sources);
      }
      // The parser may go on in the background, and the tree then changes without an edit.
      const isSame = syntaxTree(state) === syntaxTree(startState) && showsSource(state) === showsSource(startState);
      if (docChanged || viewportChanged || selectionSet || isRevised || !isSame) this.draw(docChanged);
    }

    destroy(): void {
      unregisterPreviewView(this.view);
    }

    private draw(isEdit = false): void {
      const { state, visibleRanges } = this.view;
      const ranges: Range<Decoration>[] = [];
      const heldLines = new Map<number, number>();
      const sources = new Map<number, PictureSource>();
      // One long block can reach into two visible ranges. With ranges 0 to 200 and 300 to 500, a
      // block from 100 to 400 sets this to 400 and is passed over the second time.
      let drawnTo = -1;
      for (const visible of visibleRanges) {
        for (const block of blocksFrom(syntaxTree(state), visible.from)) {
          if (block.from > visible.to) break;
          if (block.from < drawnTo) continue;
          drawnTo = block.to;
          for (const spec of read(state.doc, block)) {
            if (!spec.inline) continue;
            const from = block.from + spec.from;
            const to = block.from + spec.to;
            if (spec.makeTail) ranges.push(...this.tailOf(spec, from));
            if (!selectionTouches(state, from, to)) {
              ranges.push(this.widgetOf(spec).range(from, to));
            } else if (pictures.has(spec.name)) {
              const { source } = spec;
              const known = this.sources.get(from);
              // A picture that an edit has just put in is drawn behind its source; one that the
              // caret enters is drawn at the end of the line. When the source differs from the
              // remembered one, nothing is drawn in this round.
              const isStale = known ? known.source !== source : !spec.isPicture;
              const drawn = isStale ? null : (known?.drawn ?? (isEdit ? 'behind' : 'below'));
              sources.set(from, { source, drawn });
              const line = state.doc.lineAt(from);
              if (drawn) ranges.push(this.drawingBehind(spec).range(drawn === 'behind' ? to : line.to));
              if (drawn !== 'behind') this.hold(line.from, heldLines);
            }
          }
        }
      }
      this.heldLines = heldLines;
      this.sources = sources;
      for (const [from, height] of heldLines) ranges.push(heldLine(height).range(from));
      // Has to sort: held lines come last in the list, though they start before the drawings in
      // them.
      this.decorations = Decoration.set(ranges, true);
    }

    private hold(lineStart: number, heldLines: Map<number, number>): void {
      // The first height is taken while the line is still measured with its picture, say 240, and
      // later rounds keep 240 from the map. Measuring anew would give whatever the line has become
      // since.
      heldLines.set(lineStart, this.heldLines.get(lineStart) ?? this.view.lineBlockAt(lineStart).height);
    }

    private tailOf(spec: WidgetSpec, position: number): Range<Decoration>[] {
      const { state } = this.view;
      if (!this.tails.has(spec)) {
        const widget = spec.makeTail?.(isEditable(state));
        this.tails.set(spec, widget ? Decoration.widget({ widget: new GuardedWidget(() => widget), side: 1 }) : null);
      }
      const tail = this.tails.get(spec);
      if (!tail) return [];
      const { from, to } = state.doc.lineAt(position);
      return selectionTouches(state, from, to) ? [currentTaskLine.range(from), tail.range(to)] : [tail.range(to)];
    }

    private drawingBehind(spec: WidgetSpec): Decoration {
      // The same widget object as in the replacing decoration, only set behind a position instead
      // of over the source.
      return Decoration.widget({ widget: this.widgetOf(spec).spec.widget, side: 1 });
    }

    private widgetOf(spec: WidgetSpec): Decoration {
      const make = () => spec.make(isEditable(this.view.state));
      const known = this.known.get(spec) ?? Decoration.replace({ widget: new GuardedWidget(make) });
      this.known.set(spec, known);
      return known;
    }
  }

  const plugin = ViewPlugin.fromClass(InlineWidgets);
  const decorations = (view: EditorView) => view.plugin(plugin)?.decorations ?? Decoration.none;
  return [
    plugin,
    // Over the marks that the preview sets in them.
    Prec.high(EditorView.decorations.of(decorations)),
    EditorView.atomicRanges.of(decorations),
    heldLineTheme,
  ];
}

const isEditable = (state: EditorState) => state.facet(EditorView.editable);

function heldLine(height: number): Decoration {
  // The height travels as a variable of the line, so one fixed theme rule serves every height.
  return Decoration.line({ class: 'orvu-w-held', attributes: { style: `--held: ${height}px` } });
}
