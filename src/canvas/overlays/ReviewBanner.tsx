/*
 * Announces a change that came from outside and lets the user keep or undo it, while the cards
 * concerned glow for a while. Both follow store.externalReview: the banner stays as long as it
 * holds a review, whereas the glow runs on a timer of its own and writes to session.glow. Keeping
 * dismisses the review; undoing puts its earlier document back through an ordinary board edit.
 */
import { useLayoutEffect } from 'preact/hooks';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { pluralize } from '../../shared/text/countTexts';
import { editBoard } from '../commands/editBoard';
import { focusBoard } from '../input/focusBoard';
import type { BoardSession } from '../session';
import type { ExternalReview } from '../store/CanvasStore';

const reviewGlowMs = 3000;

function externalEditSummary({ by, added, changed, removed }: ExternalReview): string {
  // The set counts an id once even if it is in several lists: added a and b, changed b, gives 2.
  const count = new Set([...added, ...changed, ...removed]).size;
  return `${by ?? 'An external edit'} changed ${pluralize(count, 'item')}`;
}

/** Lets what came or changed from outside glow for a moment, once for each such change. */
function useReviewGlow({ store, glow }: BoardSession): void {
  useLayoutEffect(() => {
    // These live as long as the subscription and are no state, so changing them renders nothing.
    let seenAt: number | undefined;
    let frame = 0;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const endGlow = () => {
      cancelAnimationFrame(frame);
      clearTimeout(timer);
      // The test avoids notifying readers with a new but equally empty set.
      if (glow.peek().size > 0) glow.value = new Set();
    };
    // A signal's subscribe also calls back at once, so a review already there at mount glows as
    // well.
    const stop = store.externalReview.subscribe((review) => {
      if (!review || review.at === seenAt) return;
      seenAt = review.at;
      // A frame without it, so that the animation of a card that still glows starts again.
      endGlow();
      frame = requestAnimationFrame(() => {
        // Removed items have nothing left to draw, so they are left out.
        glow.value = new Set([...review.added, ...review.changed]);
        timer = setTimeout(endGlow, reviewGlowMs);
      });
    });
    // Unsubscribing comes first; then the pending frame and timer are cancelled and the glow is
    // cleared, so none outlasts the banner.
    return () => {
      stop();
      endGlow();
    };
  }, [store, glow]);
}

/** Tells of a change from outside, to be kept or undone. */
export function ReviewBanner({ session }: { readonly session: BoardSession }) {
  // Called before the early return below, since hooks must run on each render, with or without a
  // review.
  useReviewGlow(session);
  const { store } = session;
  const review = store.externalReview.value;
  if (!review) return null;
  const readOnly = session.readOnly.value;
  const keep = () => {
    store.dismissReview();
    focusBoard(session);
  };
  const undo = () => {
    // Selection and storage are touched only if the edit went through. The selection is then
    // pruned against the restored document, in which added cards are gone. The focus returns to
    // the board either way.
    if (editBoard(session, 'Undo external edit', () => review.prev)) {
      store.pruneSelection(review.prev);
      store.flush();
    }
    focusBoard(session);
  };
  return (
    <div class="orvu-canvas-review" role="status" data-canvas-chrome="">
      <Icon name="sparkles" size={16} />
      <span class="orvu-canvas-review-text">{externalEditSummary(review)}</span>
      <TextButton label="Keep" onClick={keep} />
      <TextButton
        label="Undo"
        mods="mod-ghost"
        title={readOnly ? 'This view is read-only' : 'Put the board back as it was before this change'}
        disabled={readOnly}
        onClick={undo}
      />
    </div>
  );
}
