import type { Extension } from '@codemirror/state';
import { ViewPlugin } from '@codemirror/view';
import { effect, untracked } from '@preact/signals';
import { whenIdle } from '../../shared/whenIdle';
import { wholeVault } from '../../state/vault/cacheUntilChange';
import { letsLinesGo } from '../text/scrollAnchoring';
import { type Heights, heightsOf } from './codeMirrorInternals';

/** Pixels above and below what is in sight that are drawn while nobody writes. Twice as many stay drawn above. */
const reach = 8000;

/** What one pause adds. CodeMirror draws some 500 at once: in more, a tap would have to wait. */
const step = 250;

/** Farther from what is in sight, what was drawn before is let go. */
const farthest = 1000;

/** How long nothing has to change before text is drawn ahead anew. */
const restMs = 2000;

/** Pixels of the text before and behind a part of it. They stay as they are while guesses in that part get better. */
interface DrawnPart {
  readonly above: number;
  readonly below: number;
}

/**
 * Draws the text around what somebody reads in the pauses between frames, and lets it stand. CodeMirror itself draws the next
 * lines when they are about to come into sight, and phones scroll on without waiting for it: half the screen stayed white
 * before a fast finger. What is in sight stays in its place while the guessed heights above it get better.
 *
 * A letter goes through all lines that are drawn, and a change of the vault through all that they show. So whoever writes has
 * only the lines around them, and any change lets go of the others until it has been quiet for a while.
 */
export const overscan: Extension = ViewPlugin.define((view) => {
  const heights = heightsOf(view);
  if (!heights) return {};
  const ownHeights: Heights = Object.getPrototypeOf(heights);
  const inSight = (edge: keyof Heights): number => Reflect.get(ownHeights, edge, heights);
  let drawn: DrawnPart | null = null;
  let lastTop = 0;
  let restsUntil = 0;
  let cancel: (() => void) | null = null;

  /** What was drawn. What is in sight, when somebody has leapt to another place. */
  const drawnNearby = (): Heights => {
    const seen = { visibleTop: inSight('visibleTop'), visibleBottom: inSight('visibleBottom') };
    if (!drawn) return seen;
    const visibleTop = drawn.above;
    const visibleBottom = view.contentHeight - drawn.below;
    const isNear = visibleTop < seen.visibleBottom + farthest && visibleBottom > seen.visibleTop - farthest;
    return isNear ? { visibleTop, visibleBottom } : seen;
  };
  Object.defineProperties(heights, {
    visibleTop: { configurable: true, get: () => Math.min(inSight('visibleTop'), drawnNearby().visibleTop) },
    visibleBottom: { configurable: true, get: () => Math.max(inSight('visibleBottom'), drawnNearby().visibleBottom) },
  });

  const draw = () => {
    cancel = null;
    const [top, bottom] = [inSight('visibleTop'), inSight('visibleBottom')];
    if (view.hasFocus || top >= bottom) return;
    // What lies above would only take time from what comes next.
    const isGoingDown = top > lastTop;
    lastTop = top;
    const before = drawnNearby();
    let above = Math.max(0, top - before.visibleTop);
    let below = Math.max(0, before.visibleBottom - bottom);
    const lacksAbove = above < Math.min(reach, top);
    const lacksBelow = below < Math.min(reach, view.contentHeight - bottom);
    if (!lacksAbove && !lacksBelow) return;
    if (lacksBelow && (!lacksAbove || isGoingDown || below <= above)) below += step;
    else if (!isGoingDown) above += step;
    drawn = { above: top - Math.min(above, 2 * reach), below: view.contentHeight - bottom - below };
    view.requestMeasure();
    plan();
  };
  const plan = () => {
    if (cancel) return;
    const wait = restsUntil - performance.now();
    if (wait <= 0) {
      cancel = whenIdle(draw);
      return;
    }
    const timer = setTimeout(() => {
      cancel = null;
      plan();
    }, wait);
    cancel = () => clearTimeout(timer);
  };
  const letGo = () => {
    drawn = null;
    restsUntil = performance.now() + restMs;
  };

  plan();
  // Before what is drawn hears of it: saved views that nobody sees would be worked out anew.
  const stopFollowing = effect(() => {
    wholeVault();
    if (!drawn) return;
    letGo();
    untracked(() => view.dispatch({ annotations: letsLinesGo.of(true) }));
  });
  return {
    update({ docChanged, focusChanged, viewportChanged }) {
      if (docChanged || view.hasFocus) letGo();
      if (docChanged || focusChanged || viewportChanged) plan();
    },
    destroy() {
      cancel?.();
      stopFollowing();
    },
  };
});
