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
  const first = items[0];
  if (!first || first.offsetHeight === 0) return null;

  const perRow = items.filter((item) => item.offsetTop === first.offsetTop).length;
  const boxes = exactBoxes(items.filter((_, index) => index % perRow === 0));
  const height = boxes[0]?.height ?? 0;
  const isCertain = boxes.length > 1;
  // A row that is higher than the others, such as one that is being edited, doesn't speak for them.
  const pitch = isCertain ? Math.min(...boxes.slice(1).map(({ top }, row) => top - (boxes[row]?.top ?? 0))) : height;
  return { pitch, gap: Math.max(0, pitch - height), perRow: grid ? perRow : 1, isCertain };
}

interface Box {
  readonly top: number;
  readonly height: number;
}

/**
 * Places to the fraction of a pixel that Chromium lays out with: over thousands of rows the whole pixels of
 * `offsetTop` go astray. They have to do where the list is drawn scaled.
 */
function exactBoxes(elements: readonly HTMLElement[]): readonly Box[] {
  const laidOut = elements.map(({ offsetTop, offsetHeight }) => ({ top: offsetTop, height: offsetHeight }));
  const drawn = elements.map((element) => {
    const { top, height } = element.getBoundingClientRect();
    return { top: layoutUnits(top), height: layoutUnits(height) };
  });
  const isScaled = Math.abs(extent(laidOut) - extent(drawn)) > 1;
  return isScaled ? laidOut : drawn;
}

function layoutUnits(pixels: number): number {
  return Math.round(pixels * 64) / 64;
}

function extent(boxes: readonly Box[]): number {
  const [first, last] = [boxes[0], boxes.at(-1)];
  return first && last ? last.top + last.height - first.top : 0;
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
