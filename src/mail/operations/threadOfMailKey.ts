import { withMailStore } from '../mailErrors';
import { threadOfMessage } from '../routes';

interface KeyedThread {
  readonly thread: string;
  readonly account: string;
  readonly subject: string;
}

/** The conversation of a row, whose key is that of a thread or of a message. */
export function threadOfMailKey(key: string): KeyedThread | null {
  const thread = key.startsWith('t_') ? key : threadOfMessage(key);
  if (thread === null) return null;
  const found = withMailStore(null, (store) => store.thread(thread));
  return found && { thread, account: found.account, subject: found.subject };
}
