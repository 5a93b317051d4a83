import { signal, untracked } from '@preact/signals';
import { createContext } from 'preact';
import { useContext, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { type Rect, rectsOverlap } from '../geometry/rects';
import type { BoardSession } from '../session';
import { cardTextRevision } from './renderCardText';

/** Cards out of sight that draw their bodies in one task. */
const cardsInTurn = 4;
const turnDelay = 16;

/**
 * Says when the cards of a board draw their bodies. A body blocks on the host, and the scene holds many more cards than are
 * in sight: none draws while the camera moves, then those in sight, then the others, the nearest first.
 */
export class CardPacer {
  /** Written by whoever follows the camera. */
  readonly isMoving = signal(false);
  private readonly waiting = new Map<() => void, Rect>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly session: BoardSession) {}

  mayDrawNow(card: Rect): boolean {
    return !this.isMoving.peek() && rectsOverlap(this.viewport(), card);
  }

  /** Calls `draw` when it is the card's turn. Answers what takes it out of the queue. */
  wait(card: Rect, draw: () => void): () => void {
    this.waiting.set(draw, card);
    this.timer ??= setTimeout(() => this.takeTurn(), turnDelay);
    return () => this.waiting.delete(draw);
  }

  /** Untracked: a card that asks must not render again with every step of a pan. */
  private viewport(): Rect {
    return untracked(() => this.session.camera.viewport());
  }

  private takeTurn(): void {
    if (!this.isMoving.peek() && this.session.gesture.peek() === null) {
      for (const draw of this.nextInLine()) {
        this.waiting.delete(draw);
        draw();
      }
    }
    this.timer = this.waiting.size > 0 ? setTimeout(() => this.takeTurn(), turnDelay) : undefined;
  }

  private nextInLine(): (() => void)[] {
    const view = this.viewport();
    const distance = ({ x, y }: Rect) => Math.hypot(x - view.x - view.width / 2, y - view.y - view.height / 2);
    const all = [...this.waiting];
    const inSight = all.filter(([, card]) => rectsOverlap(view, card));
    const next =
      inSight.length > 0 ? inSight : all.sort(([, a], [, b]) => distance(a) - distance(b)).slice(0, cardsInTurn);
    return next.map(([draw]) => draw);
  }
}

/** The pacer that gives cards their turns to draw. Without one, a card draws at once. */
export const CardPacerContext = createContext<CardPacer | null>(null);

/** `cardTextRevision` as of the card's last turn; null before its first. */
export function usePacedRevision(card: Rect): number | null {
  const pacer = useContext(CardPacerContext);
  const granted = useRef<number | null>(null);
  const [, setTurn] = useState<object>();
  const latest = cardTextRevision.value;
  if (granted.current !== latest && (pacer?.mayDrawNow(card) ?? true)) granted.current = latest;
  const wanted = granted.current === latest ? null : latest;
  useLayoutEffect(() => {
    if (wanted === null) return;
    return pacer?.wait(card, () => {
      granted.current = wanted;
      setTurn({});
    });
  }, [pacer, card, wanted]);
  return granted.current;
}
