import { useLayoutEffect, useRef } from 'preact/hooks';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { onPageLeaving } from '../../shared/onPageLeaving';
import { registerCanvasSession } from '../activeBoard';
import { linkClickMods, openNoteLinkWithMods } from '../cardLinks';
import { watchCardSources } from '../cards/renderCardText';
import { endPresentation } from '../commands/presentation';
import { finishCardEditing } from '../commands/tools';
import { BoardControls } from '../controls/BoardControls';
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

function joinLeaf(session: BoardSession, leafId: string): () => void {
  session.store.attachLeaf(leafId);
  const unregister = registerCanvasSession(leafId, session);
  return () => {
    unregister();
    session.store.detachLeaf(leafId);
  };
}

/** Labels and the fields of the format panel reach the board when they lose the focus. */
function finishFields({ root, store }: BoardSession): void {
  const field = root?.querySelector<HTMLElement>('.orvu-canvas-label-input:focus, .orvu-canvas-format input:focus');
  if (!field) return;
  field.blur();
  store.flush();
}

/** What is being typed is finished while the board can still be edited. */
function switchMode(session: BoardSession, mode: BoardMode): void {
  finishFields(session);
  finishCardEditing(session);
  session.mode.value = mode;
}

/** Gives a session its element: the camera follows its size, and input on it reaches the board. */
function attachRoot(session: BoardSession, root: HTMLElement): () => void {
  const { camera } = session;
  const measure = () => {
    const { clientWidth: width, clientHeight: height } = root;
    const known = camera.size.peek();
    if (width > 0 && height > 0 && (width !== known.width || height !== known.height))
      camera.size.value = { width, height };
  };
  session.root = root;
  measure();
  const observer = new ResizeObserver(measure);
  observer.observe(root);
  const removePointer = installBoardPointer(session, root);
  const removeEvents = wireBoardEvents(session, root);
  return () => {
    endPresentation(session);
    observer.disconnect();
    removePointer();
    removeEvents();
    camera.stop();
    if (session.root === root) session.root = null;
  };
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
  if (session.mode.peek() !== mode) switchMode(session, mode);

  useLayoutEffect(watchCardSources, []);
  useLayoutEffect(() => onPageLeaving(() => finishFields(session)), [session]);
  useLayoutEffect(() => (leafId === null ? undefined : joinLeaf(session, leafId)), [session, leafId]);
  useLayoutEffect(() => (root.current ? attachRoot(session, root.current) : undefined), [session]);
  // Before the camera stands, the scene would hold every card of the board.
  const isFitted = useFirstFit(session, anchor);

  const openBoard = (event: MouseEvent) => {
    if (event.target instanceof Element && event.target.closest('[data-canvas-chrome]')) return;
    event.preventDefault();
    event.stopPropagation();
    openNoteLinkWithMods(path, anchor, linkClickMods(event));
  };

  const status = session.store.status.value;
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
        session.held.space = false;
      }}
    >
      <BoardGrid camera={session.camera} />
      {status.kind === 'ready' && isFitted && <BoardWorld session={session} />}
      {status.kind === 'ready' && shown && <BoardControls key={`${path} ${leafId}`} session={session} />}
      {status.kind === 'missing' && (
        <NoticeBlock
          class="orvu-canvas-state"
          icon="file-x"
          title="Canvas not found"
          body={`${path} was deleted or moved.`}
        />
      )}
      {status.kind === 'invalid' && (
        <NoticeBlock class="orvu-canvas-state" icon="triangle-alert" title="Not a canvas" body={status.message} />
      )}
    </div>
  );
}
