/*
 * Draws the search field with its count and buttons, and the ring around the match last gone to.
 * Both read the session and keep no state of their own: typing or stepping goes through
 * goToSearchMatch, and the ring is drawn from session.flash. The bar and the ring are separate
 * components, so the ring needs no open bar.
 */
import { IconButton } from '../../shared/controls/IconButton';
import { runFieldKey } from '../../shared/keyboard';
import { boxStyle } from '../board/boxStyle';
import { closeSearch, goToSearchMatch, searchMatchRect, searchResults } from '../commands/search';
import { inflateRect } from '../geometry/rects';
import type { BoardSession } from '../session';
import { screenPlace } from './screenPlace';

/**
 * Screen pixels, added after the zoom, so the gap around the match is the same at each zoom level.
 */
const flashMargin = 6;

function countText(query: string, index: number, count: number): string {
  if (query.trim() === '') return '';
  // The index counts from 0 and may lie past the end when the matches have become fewer: index 4
  // with 3 matches reads "3 of 3".
  return count === 0 ? 'No results' : `${Math.min(index, count - 1) + 1} of ${count}`;
}

/** The field and the buttons of a board's search. */
export function BoardSearchBar({ session }: { readonly session: BoardSession }) {
  const search = session.search.value;
  if (!search) return null;
  const { query, index } = search;
  const count = searchResults(session).length;
  // Peeks when called, not when rendered, so quick presses each start from the newest index.
  const step = (by: number) => goToSearchMatch(session, (session.search.peek()?.index ?? 0) + by);
  return (
    // biome-ignore lint/a11y/useSemanticElements: older web views know no search element
    <div class="orvu-canvas-search" role="search" data-canvas-chrome="">
      <input
        type="text"
        value={query}
        placeholder="Search canvas"
        aria-label="Search canvas"
        spellcheck={false}
        enterkeyhint="search"
        onKeyDown={(event) =>
          runFieldKey(event, { Enter: () => step(event.shiftKey ? -1 : 1), Escape: () => closeSearch(session) })
        }
        onInput={(event) => {
          // The new query has to be in the signal before the jump, which is given only the session
          // and an index.
          session.search.value = { query: event.currentTarget.value, index: 0 };
          goToSearchMatch(session, 0);
        }}
      />
      <span class="orvu-canvas-search-count orvu-tnum" aria-live="polite">
        {countText(query, index, count)}
      </span>
      <IconButton
        icon="chevron-up"
        label="Previous match"
        title="Previous match (⇧Enter)"
        disabled={count === 0}
        onClick={() => step(-1)}
      />
      <IconButton
        icon="chevron-down"
        label="Next match"
        title="Next match (Enter)"
        disabled={count === 0}
        onClick={() => step(1)}
      />
      <IconButton icon="x" label="Close search" title="Close (Esc)" onClick={() => closeSearch(session)} />
    </div>
  );
}

/** A ring that fades around the match just gone to. */
export function SearchFlash({ session }: { readonly session: BoardSession }) {
  const flash = session.flash.value;
  const rect = flash && searchMatchRect(session, flash);
  if (!flash || !rect) return null;
  const { zoom } = session.camera.view.value;
  // screenPlace gives only the corner, so width and height are scaled by the zoom here. Reading
  // the view's value makes the ring follow the camera.
  const onScreen = { ...screenPlace(session.camera, rect), width: rect.width * zoom, height: rect.height * zoom };
  return <div key={flash.seq} class="orvu-canvas-flash" style={boxStyle(inflateRect(onScreen, flashMargin))} />;
}
