/*
 * Shows a small box for a request to the agent, next to the items it is about. `AskHost` renders
 * it for as long as `session.ask` holds a target. On each render the target's bounds in the
 * document are turned into a wanted place on the screen, which is then fitted into the board.
 * Sending, Escape, or a press elsewhere while the field is blank closes it.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { CanvasFile } from '../../bridge/records/boards';
import { IconButton } from '../../shared/controls/IconButton';
import { Icon } from '../../shared/icons/Icon';
import { runFieldKey } from '../../shared/keyboard';
import { pluralize } from '../../shared/text/countTexts';
import { describedTargets } from '../agent/agentRequestText';
import { askAgent, closeBoardAsk } from '../agent/askAgent';
import { pointStyle } from '../board/boxStyle';
import type { Camera } from '../camera';
import { canvasEdgeIndex, canvasStrokeIndex, placedNode } from '../document/readCanvas';
import { boundsOf, type Point, type Rect } from '../geometry/rects';
import type { BoardItemIds, BoardSession } from '../session';
import { insideBoard, screenPlace } from './screenPlace';
import { useFocusOnOpen } from './useFocusOnOpen';

const askPopoverWidth = 320;
const askGap = 8;
const askMargin = 8;
/**
 * Used for placing until the box has been measured.
 */
const assumedHeight = 132;

/**
 * An edge counts through the cards at both its ends, as it has no box of its own here. Ids that
 * the document doesn't hold are skipped.
 */
function askTargetBounds(doc: CanvasFile, target: BoardItemIds): Rect | null {
  const ends = target.edges.flatMap((id) => {
    const edge = canvasEdgeIndex(doc).get(id);
    return edge ? [edge.fromNode, edge.toNode] : [];
  });
  const strokes = target.strokes.flatMap((id) => canvasStrokeIndex(doc).get(id) ?? []);
  return boundsOf([
    ...[...target.nodes, ...ends].flatMap((id) => placedNode(doc, id) ?? []),
    ...strokes.map(({ x, y }) => ({ x, y, width: 1, height: 1 })),
  ]);
}

/** Below what it is about, or above where only that has room. */
function wantedPlace(camera: Camera, bounds: Rect | null, height: number): Point {
  const board = camera.size.value;
  // Without bounds the box is centred, a third of the way down: on a board of 1000 by 600 at x
  // 340, y 200.
  if (!bounds) return { x: (board.width - askPopoverWidth) / 2, y: board.height / 3 };
  const { x, y: bottom } = screenPlace(camera, { x: bounds.x, y: bounds.y + bounds.height });
  const below = bottom + askGap;
  const above = screenPlace(camera, bounds).y - askGap - height;
  // On a board 600 high, a box of 132 under a card that ends at 500 would reach from 508 to 640,
  // past the limit of 592. If the card starts at 300, the box goes to 160 instead. Where neither
  // side has room it stays below, and `insideBoard` has the last word.
  return { x, y: below + height > board.height - askMargin && above >= askMargin ? above : below };
}

function stopHere(event: Event): void {
  event.stopPropagation();
}

/** Takes a request to the agent about `target`. */
function AskPopover({ session, target }: { readonly session: BoardSession; readonly target: BoardItemIds }) {
  const box = useRef<HTMLDivElement>(null);
  const field = useFocusOnOpen<HTMLTextAreaElement>();
  // Just for disabling the button. Sending and closing read the field itself, so they see what is
  // typed now and not the text of an earlier render.
  const [text, setText] = useState('');
  const [height, setHeight] = useState(assumedHeight);
  // Has no dependency list, so the box is measured after each render. A changed height renders
  // once more before painting, and an equal one ends it.
  useLayoutEffect(() => setHeight(box.current?.offsetHeight ?? assumedHeight));
  useLayoutEffect(() => {
    const closeUnused = ({ target }: PointerEvent) => {
      const isInside = target instanceof Node && box.current?.contains(target);
      if (!isInside && field.current?.value.trim() === '') closeBoardAsk(session);
    };
    // Listens in the capture phase, so a handler further down that stops the event can't keep the
    // press from being noticed.
    document.addEventListener('pointerdown', closeUnused, true);
    return () => document.removeEventListener('pointerdown', closeUnused, true);
  }, [session, field]);

  const send = () => {
    const request = field.current?.value.trim();
    if (!request) return;
    // The request has been read by now, so closing the box can't lose it.
    closeBoardAsk(session);
    void askAgent(session, target, request);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    event.stopPropagation();
    // Shift+Enter gets no handler here, which leaves the new line to the text area.
    runFieldKey(event, { Escape: () => closeBoardAsk(session), ...(!event.shiftKey && { Enter: send }) });
  };

  const { camera } = session;
  const doc = session.store.doc.value;
  const count = describedTargets(doc, target).length;
  // The margin is added to the size, so that fitting the box in counts it too: 328 by 140 at the
  // assumed height.
  const size = { width: askPopoverWidth + askMargin, height: height + askMargin };
  return (
    <div
      ref={box}
      class="orvu-canvas-ask"
      role="dialog"
      aria-label="Ask agent"
      data-canvas-chrome=""
      style={pointStyle(insideBoard(camera, wantedPlace(camera, askTargetBounds(doc, target), height), size))}
      onKeyDown={onKeyDown}
      onKeyUp={stopHere}
      onWheel={stopHere}
    >
      <div class="orvu-canvas-ask-head">
        <Icon name="sparkles" size={14} />
        Ask agent about {count === 0 ? 'this board' : pluralize(count, 'item')}
      </div>
      <textarea
        ref={field}
        class="orvu-textarea"
        rows={2}
        placeholder="What should the agent do?"
        aria-label="Request"
        onInput={(event) => setText(event.currentTarget.value)}
      />
      <div class="orvu-canvas-ask-foot">
        <span>↵ send · ⇧↵ new line · esc</span>
        <IconButton icon="corner-down-left" label="Send" disabled={text.trim() === ''} onClick={send} />
      </div>
    </div>
  );
}

/**
 * Closing unmounts the box, so the next request starts with an empty field. A target that changes
 * while it is open keeps the typed text.
 */
export function AskHost({ session }: { readonly session: BoardSession }) {
  const target = session.ask.value;
  return target && <AskPopover session={session} target={target} />;
}
