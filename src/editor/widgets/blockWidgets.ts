import { syntaxTree } from '@codemirror/language';
import { type EditorState, type Extension, Prec, type Range, StateField, type Transaction } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view';
import { sameItems } from '../../shared/sameItems';
import { showsSource } from '../text/showsSource';
import { BlockWidgetHost, hostTheme, keptBlocks } from './BlockWidgetHost';
import { blocksFrom, newlyReadParts, type TextBlock, type Tree } from './readBlocks';
import { docRangeEquals, type ReadWidgets, selectionTouches } from './scanWidgets';
import { fillerOf, fitFillers, type ShownSource } from './shownSources';
import { widgetKeys } from './widgetKeys';

/** The constructs of a note that have whole lines for themselves or go over several. */
interface BlockWidgets {
  /** What the note was last read from. */
  readonly tree: Tree;
  /** All of them, drawn. */
  readonly all: DecorationSet;
  /** Where the source is shown, since the selection touches it. */
  readonly sources: readonly ShownSource[];
  /** What the editor draws. */
  readonly shown: DecorationSet;
}

/** What is drawn in place of these blocks. */
function drawn({ doc }: EditorState, blocks: readonly TextBlock[], read: ReadWidgets): Range<Decoration>[] {
  return blocks.flatMap((block) =>
    read(doc, block)
      .filter(({ inline }) => !inline)
      .map((spec) => {
        const widget = new BlockWidgetHost(spec);
        return Decoration.replace({ widget, block: spec.block }).range(block.from + spec.from, block.from + spec.to);
      }),
  );
}

const hostOf = ({ spec }: Decoration): BlockWidgetHost => spec.widget;

/** The constructs after a change. Only what Lezer has read anew is looked at. */
function readChanges({ tree, all }: BlockWidgets, { state, changes }: Transaction, read: ReadWidgets): DecorationSet {
  let constructs = all.map(changes);
  for (const { from, to, blocks } of newlyReadParts(tree, syntaxTree(state), changes)) {
    const add = drawn(state, blocks, read);
    let isStale = add.length > 0;
    constructs.between(from, to, () => {
      isStale = true;
      return false;
    });
    if (isStale) constructs = constructs.update({ filterFrom: from, filterTo: to, filter: () => false, add });
  }
  return constructs;
}

/**
 * Shown sources after an edit. A drawing of what has been changed is gone, until the selection comes back. A picture stays
 * while its name is being written, and goes with that. What is written on behind a construct is no part of it.
 */
function movedSources(
  sources: readonly ShownSource[],
  all: DecorationSet,
  { newDoc, changes }: Transaction,
): readonly ShownSource[] {
  return sources.flatMap((source) => {
    const from = changes.mapPos(source.from, -1);
    let to = changes.mapPos(source.to, 1);
    all.between(from, from, (start, end) => {
      if (start === from) to = end;
    });
    const { drawing } = source;
    if (from === to) return [];
    const stays = drawing && (drawing.spec.isPicture || docRangeEquals(newDoc, from, to, drawing.spec.source));
    return [{ ...source, from, to, drawing: stays ? drawing : null }];
  });
}

/** The sources that the selection touches: known ones, and those that it has come to. */
function touchedSources(known: readonly ShownSource[], all: DecorationSet, state: EditorState, isEdit: boolean) {
  const sources = known.filter(({ from, to }) => selectionTouches(state, from, to));
  if (!showsSource(state)) return sources;
  const starts = new Set(sources.map(({ from }) => from));
  for (const range of state.selection.ranges) {
    all.between(range.from, range.to, (from, to, decoration) => {
      if (starts.has(from)) return;
      starts.add(from);
      const host = hostOf(decoration);
      const isDrawn = host.spec.isPicture || (host.spec.staysDrawn && !isEdit);
      sources.push({ from, to, height: host.height, drawing: isDrawn ? host : null });
    });
  }
  return sources;
}

/** All constructs, but the source of those that the selection touches. */
function decorate(all: DecorationSet, sources: readonly ShownSource[], state: EditorState): DecorationSet {
  if (sources.length === 0) return all;
  const { ranges } = state.selection;
  return all.update({
    filterFrom: ranges[0]?.from,
    filterTo: ranges.at(-1)?.to,
    filter: (from, to) => !selectionTouches(state, from, to),
    add: sources.map((source) => fillerOf(state, source)).filter((filler) => filler !== null),
    sort: true,
  });
}

/** Draws constructs over whole lines, each until the selection touches it. */
export function blockWidgets(read: ReadWidgets): Extension {
  const field = StateField.define<BlockWidgets>({
    create(state) {
      const tree = syntaxTree(state);
      const all = Decoration.set(drawn(state, [...blocksFrom(tree, 0)], read));
      const sources = touchedSources([], all, state, false);
      return { tree, all, sources, shown: decorate(all, sources, state) };
    },
    update(value, tr) {
      const tree = syntaxTree(tr.state);
      const isRead = tree === value.tree && !tr.docChanged;
      if (isRead && !tr.selection && showsSource(tr.state) === showsSource(tr.startState)) return value;
      const all = isRead ? value.all : readChanges(value, tr, read);
      const known = tr.docChanged ? movedSources(value.sources, all, tr) : value.sources;
      const sources = touchedSources(known, all, tr.state, tr.docChanged);
      const stays = all === value.all && sameItems(sources, value.sources);
      return { tree, all, sources, shown: stays ? value.shown : decorate(all, sources, tr.state) };
    },
    provide: (self) => [
      // Over the marks that the preview sets in them.
      Prec.high(EditorView.decorations.from(self, ({ shown }) => shown)),
      EditorView.atomicRanges.of((view) => view.state.field(self).shown),
    ],
  });
  return [
    field,
    hostTheme,
    keptBlocks,
    fitFillers((state) => state.field(field).sources),
    widgetKeys((state) => state.field(field).shown),
  ];
}
