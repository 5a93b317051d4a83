import { syntaxTree } from '@codemirror/language';
import type { EditorState, Extension } from '@codemirror/state';
import { type EditorView, ViewPlugin } from '@codemirror/view';
import { isMarkdownPath } from '../../bridge/fileKind';
import { decodeLinkPath, stripFragment } from '../../shared/text/linkText';
import { whenIdle } from '../../shared/whenIdle';
import { withFallback } from '../../state/vault/withFallback';
import { isLinkDestination } from '../dialect/linkDestination';
import { markdownNodeNames } from '../dialect/nodeNames';
import { hasRevisionEffect } from '../preview/revisionEffect';
import type { WidgetOptions } from './livePreviewWidgets';
import { blocksFrom, type TextBlock, type Tree } from './readBlocks';

/** How far around what is drawn, in letters. */
const reach = 30_000;

/** What a question to the host takes at least, and what a pause is at most: milliseconds. */
const leastTime = 4;
const longestPause = 40;

interface LinkedFile {
  /** The link without the place in the file. */
  readonly target: string;
  readonly isEmbed: boolean;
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
      const isEmbed = isLink && node.node.parent?.name === markdownNodeNames.embed;
      files.push({ target: stripFragment(isLink ? text : decodeLinkPath(text)), isEmbed });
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
 * Finds out which files the next links and pictures lead to, and reads the next embedded notes, while nobody writes. The host
 * answers each question while the page stands still: asked only when these come into sight, it would hold up the very frame
 * that draws them.
 */
export function lookAhead({ resolve, renderNote }: Pick<WidgetOptions, 'resolve' | 'renderNote'>): Extension {
  return ViewPlugin.define((view) => {
    let known = new WeakSet<Tree>();
    let cancel: (() => void) | null = null;
    let questionTime = leastTime;

    /** One question to the host each. */
    function* openQuestions(): Generator<() => void> {
      for (const block of blocksAround(view)) {
        if (known.has(block.tree)) continue;
        for (const { target, isEmbed } of filesIn(view.state, block)) {
          yield () => resolve(target);
          if (isEmbed) yield () => readNote(resolve(target));
        }
        known.add(block.tree);
      }
    }
    let questions = openQuestions();

    const readNote = (path: string | null) => {
      if (path !== null && isMarkdownPath(path)) withFallback(() => renderNote(path), null);
    };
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
      update({ transactions, docChanged, viewportChanged, startState, state }) {
        if (hasRevisionEffect(transactions)) known = new WeakSet();
        if (docChanged) rest();
        else if (viewportChanged || syntaxTree(startState) !== syntaxTree(state)) plan();
      },
      destroy: rest,
    };
  });
}
