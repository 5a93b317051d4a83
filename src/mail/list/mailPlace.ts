import { filledText, record } from '../../shared/recordRules';
import type { Leaf } from '../../state/leaves';
import { mailCursor, mailOpenThread, setMailOpenThread } from './mailSelection';

const readPlace = record({
  view: filledText,
  thread: filledText,
  row: filledText,
});

/** How the open mail is to be found again. */
export function mailPlace({ id, target }: Leaf) {
  return { mail: { view: target, thread: mailOpenThread(id), row: mailCursor(id) } };
}

/** Puts a leaf that is about to be shown where mail was left. Answers its view; null when `state` names none. */
export function returnToMail(leafId: string, state: unknown): string | null {
  const { mail } = record({ mail: readPlace })(state);
  if (mail.view === null) return null;
  setMailOpenThread(leafId, mail.thread, mail.row);
  return mail.view;
}
