import type { RowMetrics } from './rowSlices';

export interface MeasuredRows extends RowMetrics {
  /** Two rows were there to measure. One row alone tells neither the gap nor, in a grid, how many items fit. */
  readonly isCertain: boolean;
}

/** Reads the shape of the rows from those on the page, or null when none is laid out. */
export function measureRows(root: Element, grid: boolean): MeasuredRows | null {
  let best: MeasuredRows | null = null;
  for (const group of groupsOf(root)) {
    const rows = measureGroup(group, grid);
    if (rows?.isCertain) return rows;
    if (rows && rows.perRow > (best?.perRow ?? 0)) best = rows;
  }
  return best;
}

function measureGroup(group: Element, grid: boolean): MeasuredRows | null {
  const items = elementsIn(group).filter((child) => !isLead(child) && !isPad(child));
  const first = items.at(0);
  const last = items.at(-1);
  if (!first || !last || first.offsetHeight === 0) return null;

  const perRow = items.filter((item) => item.offsetTop === first.offsetTop).length;
  const laterRows = Math.ceil(items.length / perRow) - 1;
  // Offsets are whole pixels: over many rows the pitch comes out finer than that.
  const pitch = laterRows > 0 ? (last.offsetTop - first.offsetTop) / laterRows : first.offsetHeight;
  return {
    pitch,
    gap: Math.max(0, pitch - first.offsetHeight),
    perRow: grid ? perRow : 1,
    isCertain: laterRows > 0,
  };
}

/** Where the rows of each group begin in the scroller's content; 0 for groups that aren't on the page. */
export function measureTops(root: Element, scroller: HTMLElement, groupCount: number): readonly number[] {
  const origin = pageTop(scroller) + scroller.clientTop;
  const tops = new Array<number>(groupCount).fill(0);
  for (const group of groupsOf(root)) {
    const index = Number(group.dataset.orvuWin);
    // A spacer counts: it stands for the rows above.
    const start = elementsIn(group).find((child) => !isLead(child));
    if (index < groupCount) tops[index] = (start ? pageTop(start) : pageTop(group) + paddingTop(group)) - origin;
  }
  return tops;
}

/**
 * Distance from the top of the page as laid out, as if nothing were scrolled. Unlike the place on the screen it stays
 * the same on a board, where lists are drawn scaled.
 */
function pageTop(element: HTMLElement): number {
  const parent = element.offsetParent;
  return parent instanceof HTMLElement ? element.offsetTop + parent.clientTop + pageTop(parent) : element.offsetTop;
}

function paddingTop(element: Element): number {
  return Number.parseFloat(getComputedStyle(element).paddingTop);
}

function groupsOf(root: Element): Iterable<HTMLElement> {
  return root.querySelectorAll<HTMLElement>('[data-orvu-win]');
}

function elementsIn(group: Element): HTMLElement[] {
  return [...group.children].filter((child) => child instanceof HTMLElement);
}

function isLead(element: HTMLElement): boolean {
  return element.dataset.orvuWinLead !== undefined;
}

function isPad(element: HTMLElement): boolean {
  return element.dataset.orvuWinPad !== undefined;
}
