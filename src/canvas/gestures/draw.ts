import { canvasSettings } from '../boardSettings';
import { distance } from '../edges/polylines';
import { simplifyPolyline, vertexDistance } from '../geometry/polygons';
import type { Point } from '../geometry/rects';
import { isPenLike } from '../ink/editStrokes';
import { addStroke, applyRecognisedShape } from '../ink/inkCommands';
import { penModeActive } from '../ink/penMode';
import type { InkPoint } from '../ink/pointCodec';
import { type RecognisedShape, recogniseShape } from '../ink/recogniseShape';
import type { InkStyle } from '../ink/strokes';
import { type BoardSession, type BoardTool, boardPoint } from '../session';
import { type BoardGesture, type GestureInput, type GestureSession, isEditingPress } from './gesture';

/** A pointer that stays within `holdSlop` screen pixels for so long asks for a shape. */
const holdMs = 500;
const holdSlop = 3;
/** Screen pixels by which a stored stroke may differ from the drawn one. */
const simplifyTolerance = 0.4;
const angleStep = Math.PI / 12;
const evenPressure = 0.5;

/** The tools that a pen keeps in pen mode; with any other it draws. */
const penTools: readonly BoardTool[] = ['eraser', 'lasso', 'hand', 'laser'];

/** The end of a line of the same length whose direction is a multiple of 15°. */
function angleSnappedEnd(start: InkPoint, end: InkPoint): InkPoint {
  const angle = Math.round(Math.atan2(end[1] - start[1], end[0] - start[0]) / angleStep) * angleStep;
  const length = vertexDistance(start, end);
  return [start[0] + length * Math.cos(angle), start[1] + length * Math.sin(angle), end[2]];
}

/** One stroke, from the press to the release. */
class Drawing implements GestureSession {
  readonly name = 'draw';
  private readonly session: BoardSession;
  private readonly first: InkPoint;
  private readonly points: InkPoint[];
  private readonly listening = new AbortController();
  private predicted: readonly InkPoint[] = [];
  private isStraight: boolean;
  private snap: RecognisedShape | null = null;
  private heldAt: Point;
  private holdTimer: ReturnType<typeof setTimeout> | undefined;
  private rev = 0;

  constructor(
    { session, event, screen, world }: GestureInput,
    private readonly style: InkStyle,
  ) {
    this.session = session;
    this.first = this.sample(event, world, evenPressure);
    this.points = [this.first];
    this.isStraight = event.shiftKey;
    this.heldAt = screen;
    const predict = (move: PointerEvent) => move.pointerId === event.pointerId && this.predict(move);
    session.root?.addEventListener('pointermove', predict, { signal: this.listening.signal });
    session.gesture.value = 'draw';
    this.holdAt(screen);
    this.publish();
  }

  move(event: PointerEvent, screen: Point, world: Point): void {
    const [x, y, pressure] = this.last;
    this.isStraight = event.shiftKey;
    if (world.x !== x || world.y !== y) this.points.push(this.sample(event, world, pressure));
    if (distance(this.heldAt, screen) > holdSlop) this.holdAt(screen);
    this.publish();
  }

  end(event: PointerEvent): void {
    const { session, points, style, snap } = this;
    this.cancel();
    if (snap && !event.shiftKey) {
      applyRecognisedShape(session, snap, points, style, null);
      return;
    }
    const tolerance = simplifyTolerance / session.camera.view.peek().zoom;
    const kept = event.shiftKey ? this.straightLine() : simplifyPolyline(points, tolerance);
    addStroke(session, style.tool === 'highlighter' ? 'Highlight' : 'Draw', kept, style);
  }

  cancel(): void {
    clearTimeout(this.holdTimer);
    this.listening.abort();
    this.session.inkPreview.value = null;
  }

  private get last(): InkPoint {
    return this.points.at(-1) ?? this.first;
  }

  private sample({ pressure }: PointerEvent, { x, y }: Point, fallback: number): InkPoint {
    return [x, y, this.style.pen && pressure > 0 ? pressure : fallback];
  }

  private straightLine(): InkPoint[] {
    return [this.first, angleSnappedEnd(this.first, this.last)];
  }

  private predict(event: PointerEvent): void {
    const { session } = this;
    this.predicted = (event.getPredictedEvents?.() ?? []).map((ahead) =>
      this.sample(ahead, session.camera.toWorld(boardPoint(session, ahead)), this.last[2]),
    );
    this.publish();
  }

  private holdAt(screen: Point): void {
    this.heldAt = screen;
    this.snap = null;
    clearTimeout(this.holdTimer);
    this.holdTimer = setTimeout(() => {
      this.snap = this.isStraight ? null : recogniseShape(this.points, this.style.size);
      // A pointer at rest sends no event that would take its last prediction back.
      this.predicted = [];
      this.publish();
    }, holdMs);
  }

  /** The list of points is shared, not copied: `rev` tells one state of it from the next. */
  private publish(): void {
    const { points, predicted, style, snap } = this;
    const shown = this.isStraight
      ? { points: this.straightLine(), predicted: [], snap: null }
      : { points, predicted, snap };
    this.session.inkPreview.value = { ...shown, style, rev: ++this.rev };
  }
}

function drawingTool({ session, event }: GestureInput): InkStyle['tool'] | null {
  const tool = session.tool.peek();
  if (tool === 'pen' || tool === 'highlighter') return tool;
  const drawsAnyway = event.pointerType === 'pen' && penModeActive.peek() && !penTools.includes(tool);
  return drawsAnyway ? canvasSettings.peek().inkTool.tool : null;
}

/** Draws with pen or highlighter. Shift makes a straight line, and holding still the shape that was meant. */
export const draw: BoardGesture = {
  name: 'draw',
  start(input) {
    const tool = isEditingPress(input) && !input.session.held.space ? drawingTool(input) : null;
    if (!tool) return null;
    const { inkTool, penMode } = canvasSettings.peek();
    return new Drawing(input, { ...inkTool, tool, pen: penMode !== 'off' && isPenLike(input.event) });
  },
};
