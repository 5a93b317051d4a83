import { useEffect } from 'preact/hooks';
import { preferences } from '../../state/settings/preferences';
import { withMailStore } from '../mailErrors';
import { applyMailOp } from './applyMailOp';

const delayMs = 1500;

function markRead(thread: string): void {
  const isUnread = withMailStore(false, (store) => store.thread(thread)?.messages.some(({ unread }) => unread));
  if (isUnread) applyMailOp('read', [thread], null, { quiet: true });
}

/** Marks the shown thread as read when the preference says so. Once: "Mark as unread" afterwards holds. */
export function useAutoMarkRead(leafId: string, thread: string | null): void {
  const when = preferences.value.mailMarkRead;
  // biome-ignore lint/correctness/useExhaustiveDependencies: shown in another leaf, it is shown anew
  useEffect(() => {
    if (thread === null || when === 'manual') return;
    if (when === 'open') return markRead(thread);
    const timer = setTimeout(() => markRead(thread), delayMs);
    return () => clearTimeout(timer);
  }, [leafId, thread, when]);
}
