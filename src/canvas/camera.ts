import { type ReadonlySignal, signal } from '@preact/signals';
import { clampNumber } from '../shared/recordRules';
import { wantsLessMotion } from '../shared/wantsLessMotion';
import type { CanvasCamera } from '../state/workspaceStateFormat';
import { canvasCamera, rememberCanvasCamera } from './boardCameras';
import { centreOf, type Point, type Rect, type Size } from './geometry/rects';

/** The world point at the board's top left corner, and the pixels to a world unit. */
export type CameraView = CanvasCamera;

/** Pixels at the edges of a board's element. */
export interface CoveredEdges {
  readonly top: number;
  readonly bottom: number;
}

/** Pixels between a control and what is fitted beside it. */
const controlGap = 12;

/** Pixels beside a board that opens at its start. */
const startMargin = 16;

const minZoom = 0.1;
export const maxZoom = 4;
/** Below this zoom cards show no text, only their names. */
export const textZoom = 0.4;

function clampZoom(zoom: number): number {
  return clampNumber(zoom, minZoom, maxZoom);
}

/** Maps between the units of a board's file and the pixels of its element. */
export class Camera {
  readonly #view = signal<CameraView>({ x: 0, y: 0, zoom: 1 });
  #frame = 0;

  readonly view: ReadonlySignal<CameraView> = this.#view;
  /** Of the board's element, which writes it. Zero until that is laid out. */
  readonly size = signal<Size>({ width: 0, height: 0 });
  /** What controls cover of the board, which is asked before something is put into view. */
  covered: () => CoveredEdges = () => ({ top: 0, bottom: 0 });
  /** Whether it starts where the board was left. */
  readonly restored: boolean;

  /** The view is remembered under the path of its board; without one it isn't. */
  constructor(private readonly board: { readonly path: string } | null) {
    const remembered = board && canvasCamera(board.path);
    this.restored = remembered !== null;
    if (remembered) this.#view.value = { ...remembered, zoom: clampZoom(remembered.zoom) };
  }

  /** Untracked, like `toScreen`. */
  toWorld(point: Point): Point {
    const { x, y, zoom } = this.view.peek();
    return { x: x + point.x / zoom, y: y + point.y / zoom };
  }

  toScreen(point: Point): Point {
    const { x, y, zoom } = this.view.peek();
    return { x: (point.x - x) * zoom, y: (point.y - y) * zoom };
  }

  /** The part of the world that is in sight. Tracked. */
  viewport(): Rect {
    return visibleRect(this.view.value, this.size.value);
  }

  /** A view that is no place is ignored. */
  set({ x, y, zoom: wanted }: CameraView): void {
    const zoom = clampZoom(wanted);
    const now = this.view.peek();
    if (!Number.isFinite(x + y + zoom) || (x === now.x && y === now.y && zoom === now.zoom)) return;
    this.#view.value = { x, y, zoom };
    if (this.board) rememberCanvasCamera(this.board.path, { x, y, zoom });
  }

  /** Moves the content by so many pixels. */
  panBy(dx: number, dy: number): void {
    this.stop();
    const { x, y, zoom } = this.view.peek();
    this.set({ x: x - dx / zoom, y: y - dy / zoom, zoom });
  }

  zoomAt(point: Point, factor: number): void {
    this.stop();
    this.zoomTo(point, this.view.peek().zoom * factor);
  }

  /** What lies under the screen point stays there. */
  zoomTo(point: Point, wanted: number): void {
    const zoom = clampZoom(wanted);
    const world = this.toWorld(point);
    this.set({ x: world.x - point.x / zoom, y: world.y - point.y / zoom, zoom });
  }

  /** The view that shows a rectangle in the middle, with at least `padding` pixels around it and no control over it. */
  fitted(rect: Rect, padding = 40, largestZoom = 1): CameraView {
    const free = this.#free(padding);
    return facing(centreOf(rect), free, Math.min(largestZoom, ...ratios(free, rect)));
  }

  /**
   * The view of a board that is opened: all of it, like `fitted`. Where no card could be read then, its start, as wide or
   * as high as there is room.
   */
  opening(rect: Rect): CameraView {
    const whole = this.fitted(rect);
    const free = this.#free(startMargin);
    const zoom = Math.min(1, Math.max(...ratios(free, rect)));
    if (whole.zoom >= textZoom || zoom < textZoom) return whole;
    const width = Math.min(rect.width, free.width / zoom);
    const height = Math.min(rect.height, free.height / zoom);
    return facing(centreOf({ ...rect, width, height }), free, zoom);
  }

  fit(rect: Rect, padding = 40, animate = false): void {
    this.animateTo(this.fitted(rect, padding), animate ? undefined : 0);
  }

  centreOn(point: Point, zoom = this.view.peek().zoom): void {
    this.set(facing(point, { x: 0, y: 0, ...this.size.peek() }, zoom));
  }

  /**
   * What a view that belongs to another size of the board's element has in the middle stays there. The on-screen keyboard
   * changes only the height, which calls for nothing.
   */
  turned(view: CameraView, before: Size): CameraView {
    const now = this.size.peek();
    if (now.width === before.width) return view;
    return facing(centreOf(visibleRect(view, before)), { x: 0, y: 0, ...now }, view.zoom);
  }

  /** Flies there, with the zoom changing evenly on a logarithmic scale. Jumps for those who ask for less motion. */
  animateTo(target: CameraView, durationMs = 200): void {
    this.stop();
    if (durationMs <= 0 || wantsLessMotion()) {
      this.set(target);
      return;
    }
    const start = this.view.peek();
    const zoom = clampZoom(target.zoom);
    const from = centreOf(visibleRect(start, this.size.peek()));
    const to = centreOf(visibleRect({ ...target, zoom }, this.size.peek()));
    const startedAt = performance.now();
    const step = () => {
      const progress = Math.min(1, (performance.now() - startedAt) / durationMs);
      const eased = 1 - (1 - progress) ** 3;
      // Before the view changes, so that whoever follows it can stop the flight.
      this.#frame = progress < 1 ? requestAnimationFrame(step) : 0;
      const centre = { x: from.x + (to.x - from.x) * eased, y: from.y + (to.y - from.y) * eased };
      if (progress < 1) this.centreOn(centre, start.zoom * (zoom / start.zoom) ** eased);
      else this.set(target);
    };
    this.#frame = requestAnimationFrame(step);
  }

  get isFlying(): boolean {
    return this.#frame !== 0;
  }

  /** Ends a flight where it is. */
  stop(): void {
    if (this.#frame !== 0) cancelAnimationFrame(this.#frame);
    this.#frame = 0;
  }

  /** What the controls and a margin leave of the board's element. */
  #free(padding: number): Rect {
    const { width, height } = this.size.peek();
    const covered = this.covered();
    const top = Math.max(padding, covered.top + controlGap);
    const bottom = Math.max(padding, covered.bottom + controlGap);
    return { x: padding, y: top, width: Math.max(1, width - 2 * padding), height: Math.max(1, height - top - bottom) };
  }
}

/** How often a rectangle goes into another, in width and in height. */
function ratios(free: Rect, { width, height }: Rect): [number, number] {
  return [free.width / Math.max(1, width), free.height / Math.max(1, height)];
}

/** The view with a world point in the middle of a part of the screen. */
function facing(point: Point, part: Rect, wanted: number): CameraView {
  const zoom = clampZoom(wanted);
  const { x, y } = centreOf(part);
  return { x: point.x - x / zoom, y: point.y - y / zoom, zoom };
}

/** The part of the world that a view shows on an element of a size. */
function visibleRect({ x, y, zoom }: CameraView, { width, height }: Size): Rect {
  return { x, y, width: width / zoom, height: height / zoom };
}
