import { ensureSyntaxTree, syntaxTree } from '@codemirror/language';
import type { Extension } from '@codemirror/state';
import { ViewPlugin } from '@codemirror/view';
import { whenIdle } from '../../shared/whenIdle';

/** Letters behind what is drawn: where fewer than the first have been read, the text is read on as far as the second. */
const leastAhead = 100_000;
const mostAhead = 200_000;

/** Milliseconds of a pause that are left to the next frame. */
const reserve = 3;

/** Where a grammar can't be fetched, a text of many megabytes might be begun anew in each pause. */
const mostPauses = 100;

/**
 * Reads a text ahead, in the pauses between frames. CodeMirror itself begins when somebody has scrolled past what it has
 * read: they see the source of a note then, and wait for up to a tenth of a second in which the page stands still.
 */
export const backgroundParsing: Extension = ViewPlugin.define((view) => {
  let cancel: (() => void) | null = null;
  let pauses = 0;

  const read = (deadline: IdleDeadline) => {
    cancel = null;
    pauses += 1;
    const time = deadline.timeRemaining() - reserve;
    if (time > 0 && ensureSyntaxTree(view.state, view.viewport.to + mostAhead, time)) view.dispatch({});
    else if (pauses < mostPauses) cancel = whenIdle(read);
  };
  const plan = () => {
    const { state, viewport } = view;
    if (cancel || syntaxTree(state).length >= Math.min(viewport.to + leastAhead, state.doc.length)) return;
    pauses = 0;
    cancel = whenIdle(read);
  };

  plan();
  return { update: plan, destroy: () => cancel?.() };
});
