/*
 * Draws a journal that runs backwards from an anchor day, with one card for each day, whether or
 * not it holds anything. The window of days follows from a page count: scrolling near the bottom
 * raises the count, and the next render asks the item source for the longer window. Each card
 * looks up the path of its daily note, then shows a preview of it or, where editing is allowed, a
 * button that creates it. A click on a card's title hands that day to the caller through
 * `onAnchor`.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { errorText, withoutKinds } from '../../bridge/hostErrors';
import { vaultRevision } from '../../bridge/vaultChanges';
import { onCardLinkClick } from '../../canvas/cardLinks';
import { fillDiagrams } from '../../editor/diagrams/fillDiagram';
import { minutesToClock } from '../../shared/dates/clockTexts';
import { longDateLabel } from '../../shared/dates/dayLabels';
import { addDays, daysInRange, type IsoDate } from '../../shared/dates/days';
import { groupBy } from '../../shared/groupBy';
import type { CleanHtml } from '../../shared/html/cleanHtml';
import { showHtml } from '../../shared/html/HtmlContent';
import { Icon } from '../../shared/icons/Icon';
import { dailyNotes, openDailyNote } from '../../state/dailyNotes';
import { linkClickIntent, openFile } from '../../state/navigate';
import { renderedNoteHtml } from '../../state/vault/renderedNotes';
import { type CalendarItem, itemDaysIn, itemKey, itemLabel, timedSpan } from '../calendarItem';
import { ItemDot } from '../ItemDot';
import type { ItemSource } from '../itemSources';
import { openItem } from '../openItem';

interface JournalViewProps {
  /** The newest day. */
  readonly anchor: IsoDate;
  readonly today: IsoDate;
  /**
   * A function rather than a list, because the window grows inside this view. It has to be called
   * while drawing, so that the signals it reads draw the view again.
   */
  readonly items: ItemSource;
  readonly editable: boolean;
  readonly onAnchor: (day: IsoDate) => void;
}

interface DayCardProps extends Pick<JournalViewProps, 'today' | 'editable' | 'onAnchor'> {
  readonly day: IsoDate;
  readonly items: readonly CalendarItem[];
}

const pageDays = 14;
/**
 * How close to the bottom, in pixels, the reader gets before the next page is added.
 */
const loadAheadPx = 240;
const buttonClass = 'orvu-btn mod-sm mod-ghost';

/**
 * Turns a throw into a value, so that a note that fails to render shows the error in its own card
 * and the other cards still draw. The text is empty on success, and the HTML is null on failure.
 */
function renderedOrFailure(path: string): readonly [CleanHtml | null, string] {
  try {
    return [renderedNoteHtml(path), ''];
  } catch (error) {
    return [null, withoutKinds(errorText(error))];
  }
}

/** The beginning of a daily note, rendered. It has `data-clamped` when there is more. */
function JournalPreview({ path }: { readonly path: string }) {
  const preview = useRef<HTMLDivElement>(null);
  // The note may be written meanwhile. What is rendered already is the same object.
  vaultRevision.value;
  // The pair is a new array on each render, so its two parts are the effect's dependencies. The
  // same HTML object, or an equal error text, leaves the element and its observer alone.
  const [html, failure] = renderedOrFailure(path);
  useLayoutEffect(() => {
    const element = preview.current;
    if (!element) return;
    if (html) {
      showHtml(element, html);
      fillDiagrams(element);
    } else {
      // `textContent` keeps any markup in the message as plain text, and `replaceChildren` drops
      // what an earlier run put into the element.
      const line = { className: 'orvu-props-diag', textContent: failure };
      element.replaceChildren(Object.assign(document.createElement('p'), line));
    }
    // Tells once all cards are laid out, and again when a picture has made the note longer.
    const observer = new ResizeObserver(() =>
      element.toggleAttribute('data-clamped', element.scrollHeight > element.clientHeight),
    );
    observer.observe(element);
    // Runs before the next run of the effect and on unmount, so no observer outlives the content
    // it was made for.
    return () => observer.disconnect();
  }, [html, failure]);
  // biome-ignore lint/a11y: it only gathers the clicks on the note's links
  return <div ref={preview} class="orvu-note orvu-cal-journal-note" onClick={onCardLinkClick} />;
}

function ItemRow({ item }: { readonly item: CalendarItem }) {
  // Without a span the row's time element stays, but empty.
  const span = timedSpan(item);
  return (
    <button
      type="button"
      class="orvu-cal-journal-item"
      data-kind={item.kind}
      onClick={(click) => openItem(item, click)}
    >
      <ItemDot kind={item.kind} color={item.color} />
      <time>{span && minutesToClock(span.start)}</time>
      <span class="orvu-row-label" dir="auto">
        {itemLabel(item)}
      </span>
    </button>
  );
}

/**
 * The year test compares the first four characters of both dates: 2024-12-31 seen on 2025-01-01
 * gives true, 2025-03-01 gives false. Items of kind `daily` get no row, as the card itself stands
 * for the daily note.
 */
function DayCard({ day, items, today, editable, onAnchor }: DayCardProps) {
  const path = dailyNotes.value.get(day);
  return (
    <section class="orvu-cal-journal-day" data-today={day === today ? '' : undefined}>
      <header>
        <button type="button" class="orvu-cal-journal-title" title="Show this day" onClick={() => onAnchor(day)}>
          {longDateLabel(day, day.slice(0, 4) !== today.slice(0, 4))}
        </button>
        {day === today && <span class="orvu-badge">Today</span>}
        {path && (
          <button type="button" class={buttonClass} onClick={(click) => openFile(path, linkClickIntent(click))}>
            Open
          </button>
        )}
      </header>
      {path ? (
        <JournalPreview path={path} />
      ) : (
        <div class="orvu-cal-journal-empty">
          <Icon name="notebook-pen" size={14} />
          <span>No note</span>
          {editable && (
            <button type="button" class={buttonClass} onClick={(click) => openDailyNote(day, linkClickIntent(click))}>
              Create
            </button>
          )}
        </div>
      )}
      {items.map((item) => item.kind !== 'daily' && <ItemRow key={itemKey(item)} item={item} />)}
    </section>
  );
}

/** A card for each day up to the anchor, the newest first. Older ones come as the reader nears the end. Key it by the anchor. */
export function JournalView({ anchor, items, today, editable, onAnchor }: JournalViewProps) {
  const [pages, setPages] = useState(1);
  // Both ends count, hence the 1. With the anchor 2025-03-14, one page begins 13 days earlier, on
  // 2025-03-01, and two pages begin on 2025-02-15.
  const window = { from: addDays(anchor, 1 - pageDays * pages), to: anchor };
  // An item of several days stands once, on the first of them that is shown.
  const byDay = groupBy(items(window.from, window.to), (item) => itemDaysIn(item, window)[0]);
  return (
    <div
      class="orvu-cal-journal"
      onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
        // `pages` is the value of this render, so several scroll events before the next one set
        // the same number and add one page, not several.
        if (scrollHeight - scrollTop - clientHeight < loadAheadPx) setPages(pages + 1);
      }}
    >
      {daysInRange(window)
        .reverse()
        .map((day) => (
          <DayCard
            key={day}
            day={day}
            items={byDay.get(day) ?? []}
            today={today}
            editable={editable}
            onAnchor={onAnchor}
          />
        ))}
    </div>
  );
}
