/*
 * Lets a reader explore marks that are already drawn, by pointer, arrow keys and legend. `upgrade`
 * collects the marks and the table, and after that `nearest` or `walk` picks a measured box and
 * hands it to `point`, which places the tooltip and fills it. Pointer moves share one set of boxes
 * until `hide` drops it. A press in the legend switches the state of a series, and the next
 * measurement leaves out the marks that are off.
 */
import { type ChartTable, describe, readTable } from './chartTable';
import { closestTo, exposeControls, part, ready, setAttributes, setState, UpgradingElement } from './runtime';

const legendItem = '.orvu-chart-legend li[data-series]';
const steps = new Map([
  ['ArrowLeft', -1],
  ['ArrowRight', 1],
]);

/** A mark with its centre and its top edge in the viewport. */
interface Box {
  readonly mark: Element;
  readonly x: number;
  readonly y: number;
  readonly top: number;
}

function boxOf(mark: Element): Box {
  const { left, top, width, height } = mark.getBoundingClientRect();
  return { mark, x: left + width / 2, y: top + height / 2, top };
}

const isOff = (element: Element) => element.getAttribute('data-orvu-state') === 'off';

/** Gives a drawn chart a tooltip, a walk over its marks by arrow keys, and a legend that hides series. */
export class OrvuChart extends UpgradingElement {
  private readonly crosshair = part('i', 'crosshair');
  private readonly tooltip = part('span', 'tooltip');
  private readonly swatch = this.tooltip.appendChild(part('i', 'swatch'));
  private readonly tooltipText = this.tooltip.appendChild(new Text());
  private readonly caption = part('p', 'status', { class: 'orvu-caption', 'aria-live': 'polite' });
  private plot: Element | null = null;
  private table: ChartTable = { columns: [], rows: [] };
  private marks: readonly Element[] = [];
  private isRadial = false;
  /**
   * The listeners on the element itself survive a move within the page, so they are added once.
   * Only the one on the document is taken off and put back.
   */
  private isListening = false;
  /** Measured once for each visit of the pointer: there may be thousands. */
  private boxes: readonly Box[] | null = null;
  /**
   * An index into the boxes of the latest walk, not into `marks`, and null before the first arrow
   * key. The same number can mean another mark once a series is hidden.
   */
  private keyboardPosition: number | null = null;

  disconnectedCallback(): void {
    this.hide();
    document.removeEventListener('pointerdown', this.onPressElsewhere);
    this.wired = false;
  }

  protected upgrade(): void {
    this.plot = this.querySelector('.orvu-chart-plot');
    this.marks = [...(this.plot?.querySelectorAll('[data-i]') ?? [])];
    if (this.marks.length === 0) return;
    this.table = readTable(this);
    this.isRadial = this.dataset.kind === 'pie' || this.dataset.kind === 'donut';
    this.append(this.caption);
    this.tabIndex = 0;
    exposeControls(this);
    if (!this.isListening) this.listen();
    // Adding the same function twice has no effect, which is why the handler is a field and not a
    // new closure.
    document.addEventListener('pointerdown', this.onPressElsewhere);
    for (const item of this.querySelectorAll(legendItem)) {
      // Pressed means hidden: the button of a series that is off says true.
      setAttributes(item, { tabindex: '0', role: 'button', 'aria-pressed': `${isOff(item)}` });
      item.parentElement?.setAttribute('role', 'group');
    }
    ready(this);
  }

  /** After a tap the words stay to be read, until the next one elsewhere. */
  private readonly onPressElsewhere = ({ target }: Event): void => {
    if (!(target instanceof Node && this.contains(target))) this.hide();
  };

  private listen(): void {
    this.isListening = true;
    this.addEventListener('pointerenter', () => this.measure());
    // A finger that rests doesn't move.
    this.addEventListener('pointerdown', (event) => this.onPointerMove(event));
    this.addEventListener('pointermove', (event) => this.onPointerMove(event));
    this.addEventListener('pointerleave', ({ pointerType }) => {
      // Lifting a finger also counts as leaving, and would take the tooltip away just when it can
      // be read.
      if (pointerType !== 'touch') this.hide();
    });
    this.addEventListener('keydown', (event) => this.onKeyDown(event));
    this.addEventListener('click', (event) => this.onClick(event));
  }

  private measure(): readonly Box[] {
    // The boxes keep the order of the marks in the document, and `walk` steps through them in that
    // order.
    this.boxes = this.marks.filter((mark) => !isOff(mark)).map(boxOf);
    return this.boxes;
  }

  private nearest(x: number, y: number): Box | undefined {
    // Outside a pie or donut only the horizontal distance counts. With centres at 110 and 140, a
    // pointer at 130 picks the second, however far above or below it is. A tie goes to the earlier
    // mark.
    const distance = (box: Box) => Math.hypot(box.x - x, this.isRadial ? box.y - y : 0);
    let best: Box | undefined;
    for (const box of this.boxes ?? this.measure()) if (!best || distance(box) < distance(best)) best = box;
    return best;
  }

  /** The legend and the table below say their values themselves. */
  private onPointerMove(event: PointerEvent): void {
    const box = closestTo(event, '.orvu-chart-frame') && this.nearest(event.clientX, event.clientY);
    if (box) this.point(box);
    else this.hide();
  }

  private point({ mark, x, top }: Box): void {
    const { plot, crosshair, tooltip } = this;
    const chart = this.getBoundingClientRect();
    if (plot && !this.isRadial) {
      // The crosshair is placed from the plot's left edge and the tooltip from the chart's. For a
      // mark centred at 110, with the plot at 40 and the chart at 16, they get 70 and 94.
      crosshair.style.setProperty('--orvu-at-x', `${x - plot.getBoundingClientRect().left}px`);
      if (!crosshair.parentNode) plot.append(crosshair);
    }
    tooltip.style.setProperty('--orvu-at-x', `${x - chart.left}px`);
    tooltip.style.setProperty('--orvu-at-y', `${top - chart.top}px`);
    this.swatch.dataset.paint = mark.getAttribute('data-paint') || '1';
    this.tooltipText.data = describe(this.table, mark);
    if (!tooltip.parentNode) this.append(tooltip);
  }

  private hide(): void {
    this.crosshair.remove();
    this.tooltip.remove();
    // Forces a new measurement, which `toggle` relies on, since the old boxes still follow the old
    // choice of series.
    this.boxes = null;
  }

  private onClick(event: MouseEvent): void {
    const item = closestTo(event, legendItem);
    if (item) this.toggle(item);
  }

  private onKeyDown(event: KeyboardEvent): void {
    const { key } = event;
    const step = steps.get(key);
    const item = closestTo(event, legendItem);
    if (key === 'Escape') {
      this.hide();
      this.caption.textContent = '';
    } else if (item && (key === 'Enter' || key === ' ')) {
      event.preventDefault();
      this.toggle(item);
    } else if (step) {
      event.preventDefault();
      this.walk(step);
    }
  }

  private walk(step: number): void {
    const boxes = this.measure();
    // The first step right starts from -1 and lands on 0; with four boxes, the first step left
    // starts from 4 and lands on 3.
    const from = this.keyboardPosition ?? (step > 0 ? -1 : boxes.length);
    // The walk stops at both ends. With no boxes the upper bound is -1, the position becomes 0,
    // and the lookup finds nothing.
    const position = Math.max(0, Math.min(from + step, boxes.length - 1));
    const box = boxes[position];
    if (!box) return;
    this.keyboardPosition = position;
    this.point(box);
    this.caption.textContent = describe(this.table, box.mark);
  }

  private toggle(item: Element): void {
    const series = item.getAttribute('data-series') ?? '';
    // The value goes into a selector below, so only digits pass.
    if (!/^\d+$/.test(series)) return;
    const state = isOff(item) ? null : 'off';
    item.setAttribute('aria-pressed', `${state !== null}`);
    for (const element of [item, ...this.querySelectorAll(`.orvu-chart-frame [data-series="${series}"]`)]) {
      setState(element, state);
    }
    this.hide();
  }
}
