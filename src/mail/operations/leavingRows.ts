import { type ReadonlySignal, signal } from '@preact/signals';
import { wantsLessMotion } from '../../shared/wantsLessMotion';
import { applyMailOp } from './applyMailOp';

const leaving = signal<ReadonlySet<string>>(new Set());

/** Keys of the rows that are collapsing. */
export const leavingMailRows: ReadonlySignal<ReadonlySet<string>> = leaving;

/** Where a conversation was opened by itself, no row collapses, and the host may close the screen at once. */
function leaveTimeMs(): number {
  const root = document.documentElement;
  if (wantsLessMotion() || !document.querySelector('.orvu-mail-list')) return 0;
  const duration = getComputedStyle(root).getPropertyValue('--orvu-dur-2').trim();
  return (Number.parseFloat(duration) || 0) * (duration.endsWith('ms') ? 1 : 1000);
}

/** Lets the rows of the list collapse, then applies the operation. */
export function leaveAndApplyMailOp(verb: 'archive' | 'trash', keys: readonly string[]): void {
  if (keys.length === 0) return;
  const ms = leaveTimeMs();
  if (ms <= 0) {
    applyMailOp(verb, keys);
    return;
  }
  leaving.value = new Set([...leaving.peek(), ...keys]);
  setTimeout(() => {
    leaving.value = new Set([...leaving.peek()].filter((key) => !keys.includes(key)));
    applyMailOp(verb, keys);
  }, ms);
}
