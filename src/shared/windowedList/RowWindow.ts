import { keepSameList, sameItems } from '../sameItems';
import { type MeasuredRows, measureRows, measureTops } from './measureRows';
import { estimatedTops, firstPaintSlices, type RowSlice, rowSlice, sameSlice } from './rowSlices';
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
  private measuredWidth = 0;
  private viewHeight = 0;
  /** Where the groups' rows begin. Empty while that is unknown. */
  private tops: readonly number[] = [];
  private isMoved = true;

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
    if (this.isMoved || this.canLearnMore()) this.measure();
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

    // What lies between list and scroller grows when something above the list does.
    const observer = new ResizeObserver(() => this.measure());
    observer.observe(scroller);
    for (let part: HTMLElement | null = root; part && part !== scroller; part = part.parentElement) {
      observer.observe(part);
    }

    this.scroller = scroller;
    this.unbind = () => {
      scrollEvents.removeEventListener('scroll', onScroll);
      observer.disconnect();
    };
    this.measure();
  }

  private measure(): void {
    const { root, scroller } = this;
    if (!root || !scroller) return;
    this.viewHeight = scroller.clientHeight;
    if (root.clientWidth !== this.measuredWidth || this.canLearnMore()) {
      this.measuredWidth = root.clientWidth;
      // With other rows come other spacers, and only then have the groups their places.
      if (this.learnRows(root) && this.update()) return;
    }
    this.tops = measureTops(root, scroller, this.counts.length);
    this.isMoved = false;
    this.update();
  }

  private learnRows(root: HTMLElement): boolean {
    const rows = measureRows(root, this.grid);
    const old = this.rows;
    if (!rows || (old && rows.pitch === old.pitch && rows.gap === old.gap && rows.perRow === old.perRow)) return false;
    this.rows = rows;
    this.tops = [];
    this.isMoved = true;
    return true;
  }

  /** Nothing was there to measure yet, or only single rows while there are more now. */
  private canLearnMore(): boolean {
    const { rows, slices } = this;
    return !rows || (!rows.isCertain && slices.some(({ count }) => count > rows.perRow));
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
    if (!rows) return firstPaintSlices(counts);
    const tops = this.tops.length === counts.length ? this.tops : estimatedTops(counts, rows);
    const view = { scrollTop: this.scroller?.scrollTop ?? 0, height: this.viewHeight };
    const next = counts.map((count, group) => {
      const slice = rowSlice(count, tops[group] ?? 0, rows, view);
      const old = slices[group];
      return old && sameSlice(old, slice) ? old : slice;
    });
    return keepSameList(slices, next);
  }
}
