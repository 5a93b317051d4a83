import { keepSameList, sameItems } from '../sameItems';
import { type MeasuredRows, measureRows, measureTops } from './measureRows';
import {
  estimatedTops,
  firstPaintSlices,
  type RowMetrics,
  type RowSlice,
  rowSlice,
  sameSlice,
  wholeSlices,
} from './rowSlices';
import { scrollParent } from './scrollParent';

/**
 * Follows one list on the page and knows which of its rows are in view. Layout is read only when something may have
 * changed it; scrolling is arithmetic.
 */
export class RowWindow {
  private root: HTMLElement | null = null;
  private scroller: HTMLElement | null = null;
  private unbind = () => {};

  private counts: readonly number[] = [];
  private grid = false;
  private slices: readonly RowSlice[] = [];

  private rows: MeasuredRows | null = null;
  /** The root's width when the rows were measured. */
  private rootWidth = 0;
  /** Where the groups' rows begin. Empty while that is unknown. */
  private tops: readonly number[] = [];
  private isMoved = true;

  private isGoingUp = false;
  /** The furthest that the list was scrolled in its direction. */
  private furthest = 0;

  /** `onChange` is called when other rows have come into view than `slicesOf` gave last. */
  constructor(private readonly onChange: () => void) {}

  /** What to render of groups with so many items. */
  slicesOf(counts: readonly number[], grid: boolean): readonly RowSlice[] {
    if (grid !== this.grid || !sameItems(counts, this.counts)) {
      this.counts = counts;
      this.grid = grid;
      this.isMoved = true;
      this.slices = this.slicesInView();
    }
    return this.slices;
  }

  /** Takes the element that holds all groups, or null when it goes. */
  readonly attach = (root: HTMLElement | null): void => {
    this.unbind();
    this.root = root;
    if (root) this.bind(root);
  };

  /** Called after every render. */
  readonly rendered = (): void => {
    const { root, rows, slices } = this;
    const canLearn = !rows || (!rows.isCertain && slices.some(({ count }) => count > rows.perRow));
    if (root && canLearn && this.learnRows(root)) return;
    if (this.isMoved) this.findGroups();
  };

  private bind(root: HTMLElement): void {
    if (!root.isConnected) {
      const frame = requestAnimationFrame(() => this.bind(root));
      this.unbind = () => cancelAnimationFrame(frame);
      return;
    }
    const scroller = scrollParent(root);
    // The page's own scrolling is told to the document only.
    const scrollEvents = scroller === document.documentElement ? document : scroller;
    const onScroll = () => this.update();
    scrollEvents.addEventListener('scroll', onScroll, { passive: true });

    // What lies between list and scroller grows when something above the list does. The answer may resize them again,
    // which has to wait for the next frame.
    let frame = 0;
    const observer = new ResizeObserver(() => {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(() => this.resized(root));
    });
    observer.observe(scroller);
    for (let part: HTMLElement | null = root; part && part !== scroller; part = part.parentElement) {
      observer.observe(part);
    }

    this.scroller = scroller;
    this.unbind = () => {
      scrollEvents.removeEventListener('scroll', onScroll);
      observer.disconnect();
      cancelAnimationFrame(frame);
    };
    this.resized(root);
  }

  private resized(root: HTMLElement): void {
    if (!this.learnRows(root)) this.findGroups();
  }

  /**
   * Measures the rows and tells whether others come into view by that. The groups have their places only once these are
   * rendered, so whoever calls this leaves the rest to `rendered`.
   */
  private learnRows(root: HTMLElement): boolean {
    const rows = measureRows(root, this.grid);
    const isResized = root.clientWidth !== this.rootWidth;
    if (!rows || !isBetterMeasurement(rows, this.rows, isResized)) return false;
    this.rows = rows;
    this.rootWidth = root.clientWidth;
    this.tops = [];
    this.isMoved = true;
    return this.update();
  }

  private findGroups(): void {
    const { root, scroller } = this;
    if (!root || !scroller) return;
    this.tops = measureTops(root, scroller, this.counts.length);
    this.isMoved = false;
    this.update();
  }

  private update(): boolean {
    const slices = this.slicesInView();
    if (slices === this.slices) return false;
    this.slices = slices;
    this.onChange();
    return true;
  }

  private slicesInView(): readonly RowSlice[] {
    const { counts, rows, slices } = this;
    const inView = wholeSlices(counts, rows?.perRow) ?? (rows ? this.measuredSlices(rows) : firstPaintSlices(counts));
    const next = inView.map((slice, group) => {
      const old = slices[group];
      return old && sameSlice(old, slice) ? old : slice;
    });
    return keepSameList(slices, next);
  }

  private measuredSlices(rows: RowMetrics): readonly RowSlice[] {
    const { counts, scroller } = this;
    const tops = this.tops.length === counts.length ? this.tops : estimatedTops(counts, rows);
    const scrollTop = scroller?.scrollTop ?? 0;
    this.followDirection(scrollTop, rows.pitch);
    const view = { scrollTop, height: scroller?.clientHeight ?? 0, isGoingUp: this.isGoingUp };
    return counts.map((count, group) => rowSlice(count, tops[group] ?? 0, rows, view));
  }

  /** A finger that trembles doesn't turn back: that takes more than a row. */
  private followDirection(scrollTop: number, pitch: number): void {
    const ahead = this.isGoingUp ? this.furthest - scrollTop : scrollTop - this.furthest;
    if (ahead < -pitch) this.isGoingUp = !this.isGoingUp;
    if (ahead > 0 || ahead < -pitch) this.furthest = scrollTop;
  }
}

/**
 * Whether a measurement says more than the last one. In a list that kept its width a row may still be a little higher
 * than others, for a letter from another font say: taken for a change, that would move everything below thousands of rows.
 */
function isBetterMeasurement(rows: MeasuredRows, known: MeasuredRows | null, isResized: boolean): boolean {
  if (!known) return true;
  if (!rows.isCertain) return !known.isCertain && rows.perRow > known.perRow;
  const hasOtherShape = rows.perRow !== known.perRow || Math.abs(rows.pitch - known.pitch) > known.pitch / 10;
  const isExact = rows.pitch === known.pitch && rows.gap === known.gap;
  return !known.isCertain || hasOtherShape || (isResized && !isExact);
}
