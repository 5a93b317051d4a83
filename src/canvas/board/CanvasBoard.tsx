/*
 * Shows one canvas file as a screen or inside a note, and ties its session to the page. The
 * session comes from `useBoardSession`; layout effects then join it to its leaf and give it its
 * root element, with size tracking and input, and undo both when the session changes or the board
 * goes. A change of the `mode` prop is carried into the session during render. The cards are drawn
 * once the file is ready and the camera has its first fit; a missing or invalid file gives a
 * notice instead.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { registerCanvasSession } from '../activeBoard';
import type { CoveredEdges } from '../camera';
import { linkClickMods, openNoteLinkWithMods } from '../cardLinks';
import { cardSummary } from '../cards/cardSummary';
import { endNearView } from '../cards/nearView';
import { watchCardSources } from '../cards/renderCardText';
import { endPresentation } from '../commands/presentation';
import { finishCardEditing } from '../commands/tools';
import { BoardControls } from '../controls/BoardControls';
import { canvasNodeIndex } from '../document/readCanvas';
import { wireBoardEvents } from '../input/boardEvents';
import { installBoardPointer } from '../input/boardPointer';
import type { BoardMode, BoardSession } from '../session';
import { onBoardKeyDown, onBoardKeyUp } from '../shortcuts/boardKeys';
import { BoardGrid } from './BoardGrid';
import { BoardWorld } from './BoardWorld';
import { presentIf } from './boxStyle';
import { useBoardSession } from './useBoardSession';
import { useFirstFit } from './useFirstFit';

interface CanvasBoardProps {
  readonly path: string;
  /** An embedded board has none. */
  readonly leafId?: string | null;
  readonly mode: BoardMode;
  /** The card to show first. */
  readonly anchor?: string | null;
  /** Whether the board's controls are drawn. */
  readonly shown?: boolean;
  /** Whether the Tab key stops at it. */
  readonly focusable?: boolean;
}

/**
 * Attaches the store before the session is registered, and undoes the two in reverse, so the
 * session is not found under a leaf that its store has already left.
 */
function joinLeaf(session: BoardSession, leafId: string): () => void {
  session.store.attachLeaf(leafId);
  const unregister = registerCanvasSession(leafId, session);
  return () => {
    unregister();
    session.store.detachLeaf(leafId);
  };
}

/** What is being typed is finished while the board can still be edited: fields hand it over when they are left. */
function switchMode(session: BoardSession, mode: BoardMode): void {
  const fields = '.orvu-canvas-label-input:focus, .orvu-canvas-format input:focus';
  // Looked up before the blur, since `:focus` no longer matches afterwards. Leaving the field runs
  // its handlers at once, so the flush that follows includes what they stored. The mode is set
  // last for the same reason.
  const field = session.root?.querySelector<HTMLElement>(fields);
  field?.blur();
  if (field) session.store.flush();
  finishCardEditing(session);
  session.mode.value = mode;
}

/** The controls that stand at the top and the bottom of a screen. Slides have it for themselves. */
function coveredEdges({ mode, presentation }: BoardSession, root: HTMLElement): CoveredEdges {
  // Peeked, so that asking for the edges subscribes nobody to the mode or the presentation.
  if (mode.peek() === 'embed' || presentation.peek()) return { top: 0, bottom: 0 };
  const zoom = root.querySelector<HTMLElement>('.orvu-canvas-zoom');
  const tools = root.querySelector<HTMLElement>('.orvu-canvas-toolbar');
  // A toolbar that starts at 740 in a root 800 high covers the lowest 60 pixels. A control that
  // isn't drawn covers nothing.
  return {
    top: zoom ? zoom.offsetTop + zoom.offsetHeight : 0,
    bottom: tools ? root.clientHeight - tools.offsetTop : 0,
  };
}

/** Gives a session its element: the camera follows its size, and input on it reaches the board. */
function attachRoot(session: BoardSession, root: HTMLElement): () => void {
  const { camera } = session;
  // A root that is not laid out measures 0, and then the last real size is kept. An unchanged size
  // is skipped too, because a new object would notify the camera's readers even with equal
  // numbers.
  const measure = () => {
    const { clientWidth: width, clientHeight: height } = root;
    const known = camera.size.peek();
    if (width > 0 && height > 0 && (width !== known.width || height !== known.height))
      camera.size.value = { width, height };
  };
  session.root = root;
  // Given as a function, so the controls are measured when the camera asks, not as they stand now.
  camera.covered = () => coveredEdges(session, root);
  // The observer reports later, after layout. Measuring here gives the camera a size at once, if
  // the root has one.
  measure();
  const observer = new ResizeObserver(measure);
  observer.observe(root);
  const removePointer = installBoardPointer(session, root);
  const removeEvents = wireBoardEvents(session, root);
  return () => {
    // Presentation and near view end first, while the session still has its root and its camera is
    // not yet stopped.
    endPresentation(session);
    endNearView(session);
    observer.disconnect();
    removePointer();
    removeEvents();
    camera.stop();
    // A session may have been given another element since, and that one must stay.
    if (session.root === root) session.root = null;
  };
}

/** Tells a screen reader which card is selected, but not every letter that is typed into it. */
function SelectionReport({ session: { store, editing } }: { readonly session: BoardSession }) {
  // The report is empty with no card, with several, or while one is being edited. The element
  // itself stays in the page, since screen readers announce changes inside a status region they
  // already know.
  const [id, ...others] = store.selection.value.nodes;
  const isSingle = id !== undefined && others.length === 0 && editing.value === null;
  const card = isSingle ? canvasNodeIndex(store.doc.value).get(id) : undefined;
  return (
    <div class="orvu-canvas-report" role="status">
      {card && cardSummary(card)}
    </div>
  );
}

/** A `.canvas` file, as a screen or inside a note. */
export function CanvasBoard({
  path,
  leafId = null,
  mode,
  anchor = null,
  shown = true,
  focusable = true,
}: CanvasBoardProps) {
  const session = useBoardSession(path, leafId, mode);
  const root = useRef<HTMLDivElement>(null);
  // Done during render, before the markup below is built, so the session's mode already equals the
  // prop there. Once it does, further renders skip this.
  if (session.mode.peek() !== mode) switchMode(session, mode);

  useLayoutEffect(watchCardSources, []);
  // A board without a leaf is not registered, so it can't become the active canvas session.
  useLayoutEffect(() => (leafId === null ? undefined : joinLeaf(session, leafId)), [session, leafId]);
  useLayoutEffect(() => (root.current ? attachRoot(session, root.current) : undefined), [session]);
  // Before the camera stands, the scene would hold every card of the board.
  const isFitted = useFirstFit(session, anchor);

  // Wired for embedded boards alone, in the capture phase, so a double click opens the file before
  // cards or input handlers below can act on it. Clicks on the board's own controls are let
  // through.
  const openBoard = (event: MouseEvent) => {
    if (event.target instanceof Element && event.target.closest('[data-canvas-chrome]')) return;
    event.preventDefault();
    event.stopPropagation();
    openNoteLinkWithMods(path, anchor, linkClickMods(event));
  };

  const status = session.store.status.value;
  // The grid and the report are there in every state. The world waits for the first fit as well as
  // the file, while the controls need just the file and `shown`.
  return (
    <div
      ref={root}
      class="orvu-canvas"
      role="application"
      aria-label={path}
      tabIndex={focusable ? 0 : -1}
      data-mode={mode}
      data-tool={session.tool.value}
      data-gesture={session.gesture.value ?? undefined}
      data-zoom-band={session.band.value}
      data-readonly={presentIf(session.readOnly.value)}
      data-presenting={presentIf(session.presentation.value !== null)}
      onDblClickCapture={mode === 'embed' ? openBoard : undefined}
      onKeyDown={(event) => onBoardKeyDown(session, event)}
      onKeyUp={(event) => onBoardKeyUp(session, event)}
      onBlur={() => {
        // After the focus has left, the release of the space bar goes to another element, and the
        // key would count as held for good.
        session.held.space = false;
      }}
    >
      <BoardGrid camera={session.camera} />
      {status.kind === 'ready' && isFitted && <BoardWorld session={session} />}
      {status.kind === 'ready' && shown && <BoardControls key={`${path} ${leafId}`} session={session} />}
      <SelectionReport session={session} />
      {status.kind === 'missing' && (
        <NoticeBlock
          class="orvu-canvas-state"
          icon="file-x"
          title="Canvas not found"
          body={`${path} was deleted or moved.${status.copy ? ` Your version is in ${status.copy}.` : ''}`}
        />
      )}
      {status.kind === 'invalid' && (
        <NoticeBlock class="orvu-canvas-state" icon="triangle-alert" title="Not a canvas" body={status.message} />
      )}
    </div>
  );
}
