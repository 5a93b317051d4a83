import { canvasPattern } from '../bridge/fileKind';
import { sendHostEvent } from '../bridge/hostCall';
import { takeCanvasFocus } from './boardFocus';
import { activeLeaf, type Leaf, type LeafKind, patchLeaf, singlePaneId } from './leaves';

/** Where a click wants its target. The phone has one place only; other builds of the app have more. */
export type LinkClickIntent = { readonly split: 'right' | 'down' } | { readonly newTab: true } | Record<string, never>;

interface OpenOptions {
  readonly split?: 'right' | 'down';
  readonly newTab?: true;
  readonly kind?: LeafKind;
}

/** The leaf whose file was moved, until the host shows it there or the page asks for anything else. */
let moved: { readonly leafId: string } | null = null;

/**
 * Tells the host where the file of the open leaf is now. It answers by mounting that, which is no new opening. Where the
 * host has shown something else meanwhile, it hears nothing.
 */
export function tellMove({ id, kind, target: from }: Leaf, to: string): void {
  const move = { leafId: id };
  moved = move;
  // A folder's own note moves twice in a row. The host hears only where it came to rest.
  queueMicrotask(() => {
    const open = activeLeaf.peek();
    if (moved === move && (open?.id === id || open?.target === from)) sendHostEvent('navigate', { target: to, kind });
  });
}

/** Whether a `mount` only follows a move: the open leaf shows this already. */
export function followsMove(kind: LeafKind, target: string): boolean {
  const leaf = activeLeaf.peek();
  if (!moved || leaf?.id !== moved.leafId || leaf.kind !== kind || leaf.target !== target) return false;
  moved = null;
  return true;
}

/** Asks the host to show something. A board opens at the card that was queued for it. */
export function navigateTo(target: string, kind: LeafKind): void {
  moved = null;
  const cardId = kind === 'note' && canvasPattern.test(target) ? takeCanvasFocus(target) : null;
  sendHostEvent('navigate', { target: cardId ? `${target}#${cardId}` : target, kind });
}

export function openNote(path: string, _options?: LinkClickIntent): void {
  navigateTo(path, 'note');
}

export function openFile(path: string, { kind = 'note' }: OpenOptions = {}): void {
  navigateTo(path, kind);
}

/** Answers the id of the new leaf. On the phone that is null: the host opens it, later. */
export function openTarget(kind: LeafKind, target: string | null, _title?: string, _paneId?: string): string | null {
  if (target !== null) navigateTo(target, kind);
  return null;
}

/** Shows a target in the open leaf when that is of the kind, and answers its id; else asks the host and answers null. */
export function showInActiveLeaf(kind: LeafKind, target: string | null, title: string): string | null {
  const leaf = activeLeaf.peek();
  if (leaf?.kind !== kind) return openTarget(kind, target, title);
  patchLeaf(leaf.id, { target, title });
  return leaf.id;
}

/** Asks the host to close what is open. */
export function closeLeaf(_paneId?: string, _leafId?: string): void {
  sendHostEvent('close', {});
}

/** Opens nothing: there is one pane, whose id is the answer. */
export function openInSplit(_paneId?: string, _direction?: 'right' | 'down', _target?: unknown): string {
  return singlePaneId;
}

type ClickKeys = Pick<MouseEvent, 'altKey' | 'ctrlKey' | 'metaKey'> & { readonly button?: number };

/** What the keys held during a click ask for. */
export function linkClickIntent({ altKey, ctrlKey, metaKey, button }: ClickKeys): LinkClickIntent {
  const mod = ctrlKey || metaKey;
  if (altKey) return { split: mod ? 'down' : 'right' };
  return mod || button === 1 ? { newTab: true } : {};
}
