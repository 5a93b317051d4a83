import { syntaxTree } from '@codemirror/language';
import type { EditorState, Extension } from '@codemirror/state';
import { EditorView, ViewPlugin } from '@codemirror/view';
import { linkOfAddress } from '../../shared/text/linkText';
import { whenIdle } from '../../shared/whenIdle';
import { withFallback } from '../../shared/withFallback';
import { askForThumbnail } from '../../state/thumbnails';
import { isLinkDestination } from '../dialect/linkDestination';
import { markdownNodeNames } from '../dialect/nodeNames';
import { hasRevisionEffect } from '../preview/revisionEffect';
import { keptBlocks } from './BlockWidgetHost';
import type { WidgetOptions } from './livePreviewWidgets';
import { blocksFrom, type TextBlock, type Tree } from './readBlocks';
import { SourceWidget } from './SourceWidget';
import type { ReadWidgets, WidgetSpec } from './scanWidgets';

/** How far around what is drawn, in letters. */
const reach = 30_000;

/** What a question to the host takes at least, and what a pause is at most: milliseconds. */
const leastTime = 4;
const longestPause = 40;

interface LinkedFile {
  readonly target: string;
  readonly isShown: boolean;
}

/** The files that links and embeds of a block name. */
function filesIn({ doc }: EditorState, { tree, from }: TextBlock): LinkedFile[] {
  const files: LinkedFile[] = [];
  tree.iterate({
    enter(node) {
      const isLink = node.name === markdownNodeNames.wikilinkTarget;
      if (!isLink && !(node.name === 'URL' && node.node.parent?.name === 'Image' && isLinkDestination(node.node)))
        return;
      const text = doc.sliceString(from + node.from, from + node.to);
      const isShown = !isLink || node.node.parent?.name === markdownNodeNames.embed;
      files.push({ target: isLink ? text : linkOfAddress(text), isShown });
    },
  });
  return files;
}

/** Below what is drawn, then above it. */
function* blocksAround({ state, viewport }: EditorView): Generator<TextBlock> {
  const tree = syntaxTree(state);
  for (const block of blocksFrom(tree, viewport.to)) {
    if (block.from > viewport.to + reach) break;
    yield block;
  }
  for (const block of blocksFrom(tree, viewport.from, true)) {
    if (block.to < viewport.from - reach) break;
    yield block;
  }
}

/**
 * Finds out which files the next links and pictures lead to, and what the next embedded notes, saved views, sheets and boards
 * hold, while nobody writes. The host answers each question while the page stands still: asked only when these come into
 * sight, it would hold up the very frame that draws them.
 */
export function prefetchNearby({ resolve }: Pick<WidgetOptions, 'resolve'>, read: ReadWidgets): Extension {
  return ViewPlugin.define((view) => {
    let known = new WeakSet<Tree>();
    let cancel: (() => void) | null = null;
    let questionTime = leastTime;

    /** One question to the host each. */
    function* openQuestions(): Generator<() => void> {
      for (const block of blocksAround(view)) {
        if (known.has(block.tree)) continue;
        for (const { target, isShown } of filesIn(view.state, block)) {
          yield () => resolve(target);
          if (isShown) yield () => askForPicture(resolve(target));
        }
        for (const spec of read(view.state.doc, block)) if (!spec.isPicture) yield () => askForDrawing(spec);
        known.add(block.tree);
      }
    }
    let questions = openQuestions();

    const askForPicture = (path: string | null) => {
      if (path !== null) askForThumbnail(path);
    };
    const askForDrawing = (spec: WidgetSpec) =>
      // What fails is told where it is drawn.
      withFallback(() => {
        if (view.plugin(keptBlocks)?.has(spec)) return;
        const widget = spec.make(view.state.facet(EditorView.editable));
        if (widget instanceof SourceWidget) widget.prefetch();
      }, undefined);
    const ask = (question: () => void) => {
      const start = performance.now();
      question();
      const time = performance.now() - start;
      // What was known before takes none.
      if (time > 0.5) questionTime = Math.min(Math.max(leastTime, time), longestPause);
    };
    const look = (deadline: IdleDeadline) => {
      cancel = null;
      try {
        while (deadline.timeRemaining() > questionTime) {
          const { done, value } = questions.next();
          if (done) return;
          ask(value);
        }
        cancel = whenIdle(look);
      } catch {
        // Told where the link is drawn.
      }
    };
    const plan = () => {
      questions = openQuestions();
      cancel ??= whenIdle(look);
    };
    const rest = () => {
      cancel?.();
      cancel = null;
    };

    plan();
    return {
      update({ transactions, docChanged, focusChanged, viewportChanged, startState, state }) {
        // What was drawn is kept only until then.
        const isOld = focusChanged || hasRevisionEffect(transactions);
        if (isOld) known = new WeakSet();
        if (docChanged) rest();
        else if (viewportChanged || syntaxTree(startState) !== syntaxTree(state) || (isOld && !view.hasFocus)) plan();
      },
      destroy: rest,
    };
  });
}
