import type { Extension } from '@codemirror/state';
import { type EditorView, ViewPlugin } from '@codemirror/view';
import { effect, untracked } from '@preact/signals';
import { whenIdle } from '../../shared/whenIdle';
import { wholeVault } from '../../state/vault/cacheUntilChange';
import { letsLinesGo } from '../text/scrollAnchoring';

/** Pixels below what is in sight that are drawn while nobody writes, and above it that stay drawn. */
const reach = 8000;

/** What one pause adds. CodeMirror draws some 500 at once: in more, a tap would have to wait. */
const step = 250;

/** Farther from what is in sight, what was drawn before is let go. */
const farthest = 1000;

/** How long nothing has to change before text is drawn ahead anew. */
const restMs = 2000;

interface Heights {
  readonly visibleTop: number;
  readonly visibleBottom: number;
}

/**
 * Draws the text below what somebody reads in the pauses between frames, and lets it stand. CodeMirror itself draws the next
 * lines when they are about to come into sight, and phones scroll on without waiting for it: half the screen stayed white
 * below a fast finger.
 *
 * A letter goes through all lines that are drawn, and a change of the vault through all that they show. So whoever writes has
 * only the lines around them, and any change lets go of the others until it has been quiet for a while.
 */
export const drawAhead: Extension = ViewPlugin.define((view) => {
  const heights = heightsOf(view);
  const ownHeights: Heights = Object.getPrototypeOf(heights);
  const inSight = (edge: keyof Heights): number => Reflect.get(ownHeights, edge, heights);
  let drawn: Heights | null = null;
  let restsUntil = 0;
  let cancel: (() => void) | null = null;

  /** What was drawn, unless somebody has leapt to another place. */
  const drawnNearby = () =>
    drawn &&
    drawn.visibleTop < inSight('visibleBottom') + farthest &&
    drawn.visibleBottom > inSight('visibleTop') - farthest
      ? drawn
      : null;
  Object.defineProperties(heights, {
    visibleTop: {
      configurable: true,
      get: () => Math.min(inSight('visibleTop'), drawnNearby()?.visibleTop ?? Number.POSITIVE_INFINITY),
    },
    visibleBottom: {
      configurable: true,
      get: () => Math.max(inSight('visibleBottom'), drawnNearby()?.visibleBottom ?? 0),
    },
  });

  const draw = () => {
    cancel = null;
    const [top, bottom] = [inSight('visibleTop'), inSight('visibleBottom')];
    if (view.hasFocus || top >= bottom) return;
    const before = drawnNearby() ?? { visibleTop: top, visibleBottom: bottom };
    const lowest = Math.min(bottom + reach, view.contentHeight);
    if (before.visibleBottom >= lowest) return;
    // What is above stays where it was seen. Its height is a guess elsewhere, and drawing it would move the text in sight.
    drawn = {
      visibleTop: Math.max(before.visibleTop, top - 2 * reach),
      visibleBottom: Math.min(lowest, before.visibleBottom + step),
    };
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

/** Where CodeMirror keeps the heights between which it draws. Nothing public in @codemirror/view 6.44.3 widens them. */
function heightsOf(view: EditorView): Heights {
  return (view as unknown as { readonly viewState: Heights }).viewState;
}
