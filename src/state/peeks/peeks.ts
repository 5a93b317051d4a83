import { computed, effect, type ReadonlySignal, signal } from '@preact/signals';
import { isAtOrUnder, movedPath } from '../../shared/pathParts';
import { randomId } from '../../shared/randomId';
import { onPathMoved, onPathTrashed } from '../files/pathMoves';
import type { LinkNavigation } from '../followNoteLink';
import { activeLeaf, activePaneId } from '../leaves';
import { linkClickIntent, openFile } from '../navigate';
import { patchWorkspaceState, workspaceState } from '../workspaceState';
import { type PeekAnchor, type PeekSize, placePeek } from './placePeek';

/** A small window over the screen, with a note or with the card of a web address. Place and size are whole pixels. */
export interface Peek extends PeekSize {
  readonly id: string;
  readonly kind: 'note' | 'url';
  /** The note's path, or the address. */
  readonly target: string;
  readonly x: number;
  readonly y: number;
  /** It stays when the others close by themselves. */
  readonly pinned: boolean;
  /** Only its bar is shown. */
  readonly collapsed: boolean;
  /** Its note has text that isn't written yet. */
  readonly dirty: boolean;
}

const mostPeeks = 4;
const leastSize: PeekSize = { w: 280, h: 220 };

const open = signal<readonly Peek[]>([]);

/** The open windows, oldest first. */
export const peeks: ReadonlySignal<readonly Peek[]> = open;

function allowedSize({ w, h }: PeekSize): PeekSize {
  return { w: Math.max(leastSize.w, Math.round(w)), h: Math.max(leastSize.h, Math.round(h)) };
}

/** Shows a target beside its link, in the oldest unpinned window or else a new one, and gives that window's id. */
export function openPeek(kind: Peek['kind'], target: string, anchor: PeekAnchor): string {
  const size = allowedSize(workspaceState().peek);
  const shown = { kind, target, ...placePeek(anchor, size), collapsed: false, dirty: false };
  const reused = open.peek().find((peek) => !peek.pinned);
  if (reused) {
    if (reused.kind !== kind || reused.target !== target) patchPeek(reused.id, shown);
    return reused.id;
  }
  const id = randomId();
  open.value = [...open.peek(), { id, ...shown, ...size, pinned: false }].slice(-mostPeeks);
  return id;
}

function closeWhere(closes: (peek: Peek) => boolean): void {
  if (open.peek().some(closes)) open.value = open.peek().filter((peek) => !closes(peek));
}

export function closePeek(id: string): void {
  closeWhere((peek) => peek.id === id);
}

export function closeUnpinnedPeeks(): void {
  closeWhere((peek) => !peek.pinned);
}

/** What "back" does while a window is open. */
export function closeLastPeek(): void {
  closeWhere((peek) => peek === open.peek().at(-1));
}

function findPeek(id: string): Peek | undefined {
  return open.peek().find((peek) => peek.id === id);
}

/** Does nothing for a window that isn't open. */
function patchPeek(id: string, patch: Partial<Omit<Peek, 'id'>>): void {
  if (findPeek(id)) open.value = open.peek().map((peek) => (peek.id === id ? { ...peek, ...patch } : peek));
}

export function setPeekPinned(id: string, pinned: boolean): void {
  patchPeek(id, { pinned });
}

export function setPeekCollapsed(id: string, collapsed: boolean): void {
  patchPeek(id, { collapsed });
}

/** Writing in a window pins it, and it stays pinned once the text is saved. */
export function setPeekDirty(id: string, dirty: boolean): void {
  patchPeek(id, dirty ? { dirty, pinned: true } : { dirty });
}

export function movePeek(id: string, x: number, y: number): void {
  patchPeek(id, { x: Math.round(x), y: Math.round(y) });
}

/** New windows get this size, too. */
export function resizePeek(id: string, w: number, h: number): void {
  const size = allowedSize({ w, h });
  patchPeek(id, size);
  patchWorkspaceState({ peek: size });
}

/** Narrows a window that reaches past the right edge, so that its two margins are equal. */
export function fitPeekToWindow(id: string): void {
  const peek = findPeek(id);
  if (!peek || peek.x + peek.w <= innerWidth) return;
  // One that was dragged far to the right would have no width left, so it comes back.
  const x = Math.min(peek.x, Math.max(0, Math.floor((innerWidth - leastSize.w) / 2)));
  patchPeek(id, { x, w: innerWidth - 2 * x });
}

/** Opens what a window shows as the screen, and closes the window. */
export function openPeekAsPane(id: string, { mod, alt }: LinkNavigation['mods']): void {
  const peek = findPeek(id);
  if (!peek) return;
  const intent = linkClickIntent({ altKey: alt, ctrlKey: mod, metaKey: false });
  openFile(peek.target, { ...intent, kind: peek.kind === 'url' ? 'web' : 'note' });
  closePeek(id);
}

function showsNoteIn({ kind, target }: Peek, path: string): boolean {
  return kind === 'note' && isAtOrUnder(target, path);
}

/** Windows follow their notes, and the unpinned ones end with the screen that they were opened over. */
export function startPeeks(): void {
  const screen = computed(() => `${activePaneId.value}\n${activeLeaf.value?.target}`);
  let last = screen.peek();
  effect(() => {
    if (screen.value !== last) closeUnpinnedPeeks();
    last = screen.value;
  });
  onPathMoved((from, to) => {
    for (const peek of open.peek()) {
      if (showsNoteIn(peek, from)) patchPeek(peek.id, { target: movedPath(peek.target, from, to) });
    }
  });
  onPathTrashed((path) => closeWhere((peek) => showsNoteIn(peek, path)));
}
