import { syntaxTree } from '@codemirror/language';
import type { Extension } from '@codemirror/state';
import { type EditorView, ViewPlugin } from '@codemirror/view';
import { decodeLinkPath, stripFragment } from '../../shared/text/linkText';
import { markdownNodeNames } from '../dialect/nodeNames';
import type { WidgetOptions } from './livePreviewWidgets';

/** How far ahead of what is drawn, in letters. */
const reach = 20_000;

/** What a question to the host may take. */
const questionMs = 4;

/** The files that links and embeds between two positions name. */
function targetsIn({ state }: EditorView, from: number, to: number): string[] {
  const targets: string[] = [];
  syntaxTree(state).iterate({
    from,
    to,
    enter(node) {
      const isLink = node.name === markdownNodeNames.wikilinkTarget;
      if (!isLink && !(node.name === 'URL' && node.node.parent?.name === 'Image')) return;
      const text = state.sliceDoc(node.from, node.to);
      targets.push(stripFragment(isLink ? text : decodeLinkPath(text)));
    },
  });
  return targets;
}

/**
 * Finds out while someone scrolls which files the next links and pictures lead to. The host answers each question while
 * the page stands still: asked only when these come into sight, it would hold up the very frame that draws them.
 */
export function lookAhead(resolve: WidgetOptions['resolve']): Extension {
  return ViewPlugin.define((view) => {
    let waiting: string[] | null = [];
    let idle = 0;
    const look = (deadline: IdleDeadline) => {
      const { from, to } = view.viewport;
      waiting ??= [
        ...targetsIn(view, to, Math.min(to + reach, view.state.doc.length)),
        ...targetsIn(view, Math.max(0, from - reach), from).reverse(),
      ];
      idle = 0;
      try {
        while (waiting.length > 0 && deadline.timeRemaining() > questionMs) resolve(waiting.shift() ?? '');
      } catch {
        // Told where the link is drawn.
        waiting = [];
      }
      if (waiting.length > 0) idle = requestIdleCallback(look);
    };
    return {
      update({ viewportChanged, transactions }) {
        if (!viewportChanged || transactions.length > 0) return;
        waiting = null;
        idle ||= requestIdleCallback(look);
      },
      destroy: () => cancelIdleCallback(idle),
    };
  });
}
