import { computed, type ReadonlySignal, type Signal, signal } from '@preact/signals';
import { Camera, type CameraView, textZoom } from './camera';
import type { Point, Rect } from './geometry/rects';
import type { InkPoint } from './ink/pointCodec';
import type { RecognisedShape } from './ink/recogniseShape';
import type { InkStyle } from './ink/strokes';
import { type BoardScene, createBoardScene } from './scene/boardScene';
import type { CanvasStore } from './store/CanvasStore';

/** How a board is open: "embed" stands for one inside a note or a card. */
export type BoardMode = 'edit' | 'read' | 'embed';

export type BoardTool =
  | 'select'
  | 'hand'
  | 'text'
  | 'note'
  | 'media'
  | 'link'
  | 'group'
  | 'connect'
  | 'pen'
  | 'highlighter'
  | 'eraser'
  | 'lasso'
  | 'laser';

/** How much of a card is drawn. */
export type ZoomBand = 'full' | 'title' | 'block';

/** Axis "x" is a vertical line at x = `at`, from y = `from` to y = `to`. */
export interface SnapGuide {
  readonly axis: 'x' | 'y';
  readonly at: number;
  readonly from: number;
  readonly to: number;
}

/** The stroke that is being drawn, in world units. */
export interface InkPreview {
  readonly points: readonly InkPoint[];
  readonly predicted: readonly InkPoint[];
  readonly style: InkStyle;
  readonly snap: RecognisedShape | null;
  /** Goes up with every update. */
  readonly rev: number;
}

export interface BoardItemIds {
  readonly nodes: readonly string[];
  readonly edges: readonly string[];
  readonly strokes: readonly string[];
}

/** The slides shown so far, and the camera and tool to come back to. */
interface Presentation {
  readonly visited: readonly string[];
  readonly camera: CameraView;
  readonly tool: BoardTool;
}

export interface BoardSessionOptions {
  readonly leafId: string | null;
  readonly store: CanvasStore;
  readonly mode: BoardMode;
}

/** One view of a board: what all its components, gestures and commands are given. Places are in world units. */
export interface BoardSession {
  /** Follows the file when it is moved. */
  readonly path: string;
  readonly leafId: string | null;
  readonly store: CanvasStore;
  readonly camera: Camera;
  readonly scene: BoardScene;
  readonly mode: Signal<BoardMode>;
  readonly readOnly: ReadonlySignal<boolean>;
  readonly tool: Signal<BoardTool>;
  readonly band: ReadonlySignal<ZoomBand>;
  readonly marquee: Signal<Rect | null>;
  readonly guides: Signal<readonly SnapGuide[]>;
  /** The name of the running gesture. */
  readonly gesture: Signal<string | null>;
  /** The text card that is being edited in place. */
  readonly editing: Signal<string | null>;
  readonly pointer: Signal<Point | null>;
  /** What is being pressed: the space bar, and the board itself. */
  readonly held: { space: boolean; pointer: boolean };
  /** What the ask popover is about. */
  readonly ask: Signal<BoardItemIds | null>;
  /** Cards that have just come or changed from outside. */
  readonly glow: Signal<ReadonlySet<string>>;
  readonly cheatsheet: Signal<boolean>;
  readonly labelEdit: Signal<{ readonly kind: 'edge' | 'group'; readonly id: string } | null>;
  /** Asks for a web address: of the link card `id`, or for a new one. */
  readonly prompt: Signal<{ readonly kind: 'url'; readonly at: Point; readonly id?: string } | null>;
  /** The card under a connecting drag. */
  readonly hover: Signal<string | null>;
  /** Path data of the edge that is being drawn. */
  readonly draft: Signal<string | null>;
  readonly inkPreview: Signal<InkPreview | null>;
  readonly lasso: Signal<readonly Point[] | null>;
  readonly search: Signal<{ readonly query: string; readonly index: number } | null>;
  readonly flash: Signal<{ readonly kind: 'node' | 'edge'; readonly id: string; readonly seq: number } | null>;
  readonly focusMode: Signal<boolean>;
  readonly presentation: Signal<Presentation | null>;
  readonly laser: Signal<readonly (Point & { readonly t: number })[]>;
  /** Where the diagram that is being asked for will go. */
  readonly mermaid: Signal<Point | null>;
  /** The board's element while it is mounted. */
  root: HTMLElement | null;
}

function zoomBand(zoom: number): ZoomBand {
  if (zoom >= textZoom) return 'full';
  return zoom >= 0.2 ? 'title' : 'block';
}

/** Where an event happened, in pixels from the board's top left corner. */
export function boardPoint({ root }: BoardSession, event: Pick<MouseEvent, 'clientX' | 'clientY'>): Point {
  const { left, top } = root?.getBoundingClientRect() ?? { left: 0, top: 0 };
  return { x: event.clientX - left, y: event.clientY - top };
}

/** Starts no timer and no listener. The caller stops the camera and releases the store. */
export function createBoardSession({ leafId, store, mode }: BoardSessionOptions): BoardSession {
  const camera = new Camera(mode === 'embed' ? null : store);
  const session: BoardSession = {
    get path() {
      return store.path;
    },
    leafId,
    store,
    camera,
    scene: createBoardScene(store, camera),
    mode: signal(mode),
    readOnly: computed(
      () => session.mode.value !== 'edit' || store.readOnly.value || session.presentation.value !== null,
    ),
    tool: signal('select'),
    band: computed(() => zoomBand(camera.view.value.zoom)),
    marquee: signal(null),
    guides: signal([]),
    gesture: signal(null),
    editing: signal(null),
    pointer: signal(null),
    held: { space: false, pointer: false },
    ask: signal(null),
    glow: signal(new Set()),
    cheatsheet: signal(false),
    labelEdit: signal(null),
    prompt: signal(null),
    hover: signal(null),
    draft: signal(null),
    inkPreview: signal(null),
    lasso: signal(null),
    search: signal(null),
    flash: signal(null),
    focusMode: signal(false),
    presentation: signal(null),
    laser: signal([]),
    mermaid: signal(null),
    root: null,
  };
  return session;
}
