import { useEffect } from 'preact/hooks';
import { preferences } from '../../state/settings/preferences';
import { withMailStore } from '../mailErrors';
import { applyMailOp, mailOpApplied } from './applyMailOp';
import { threadOfMailKey } from './threadOfMailKey';

const delayMs = 1500;

function markRead(thread: string): void {
  const isUnread = withMailStore(false, (store) => store.thread(thread)?.messages.some(({ unread }) => unread));
  if (isUnread) applyMailOp('read', [thread], null, { quiet: true });
}

/** Marks the shown thread as read when the preference says so. Once, and not after "Mark as unread", however early. */
export function useAutoMarkRead(leafId: string, thread: string | null): void {
  const when = preferences.value.mailMarkRead;
  // biome-ignore lint/correctness/useExhaustiveDependencies: shown in another leaf, it is shown anew
  useEffect(() => {
    if (thread === null || when === 'manual') return;
    if (when === 'open') return markRead(thread);
    const timer = setTimeout(() => markRead(thread), delayMs);
    const stop = mailOpApplied.on(({ verb, keys }) => {
      if (verb === 'unread' && keys.some((key) => threadOfMailKey(key)?.thread === thread)) clearTimeout(timer);
    });
    return () => {
      clearTimeout(timer);
      stop();
    };
  }, [leafId, thread, when]);
}
