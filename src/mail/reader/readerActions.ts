import { copyToClipboard } from '../../shared/copyToClipboard';
import type { MenuEntry } from '../../shared/menu/menuState';
import type { MailKeyAction } from '../../shared/shortcuts/appShortcuts';
import type { ReplyMode } from '../drafts/createMailDraft';
import { applyMailOp, undoLastMailOp } from '../operations/applyMailOp';
import { labelOrMove } from '../operations/labelOrMove';
import { leaveAndApplyMailOp } from '../operations/leavingRows';
import type { MailboxMode } from '../operations/mailboxChoices';
import { pickAndSnooze } from '../operations/SnoozePicker';
import { mailThreadLink, openMailThread } from '../routes';
import { createTaskFromThread, saveThreadToVault } from './saveToVault';

/** A reader as it is on the screen now. */
export interface ShownReader {
  readonly thread: string;
  /** Undefined for a conversation that the store doesn't have. */
  readonly account: string | undefined;
  readonly starred: boolean;
  /** Answers the last message. */
  readonly reply: (mode: ReplyMode) => void;
  readonly onBack: (() => void) | undefined;
  /** Closes the reader of a conversation that has left its list. */
  readonly onGone: () => void;
}

interface ReaderAction {
  readonly act: MailKeyAction;
  /** Its button in the toolbar; without one it is only a key. */
  readonly button?: { readonly label: string; readonly icon: string; readonly pressed?: boolean };
  readonly run: (anchor: HTMLElement) => void;
}

/** What can be done to a conversation, in the order of the toolbar. */
export function readerActions({
  thread,
  account,
  starred,
  reply,
  onBack,
  onGone,
}: ShownReader): readonly ReaderAction[] {
  const keys = [thread];
  const remove = (verb: 'archive' | 'trash') => () => {
    leaveAndApplyMailOp(verb, keys);
    onGone();
  };
  const file = (mode: MailboxMode) => (anchor: HTMLElement) =>
    labelOrMove(anchor, mode, account ? [{ key: thread, account }] : []);
  return [
    ...(onBack ? [{ act: 'back', button: { label: 'Back', icon: 'arrow-left' }, run: onBack } as const] : []),
    { act: 'archive', button: { label: 'Archive', icon: 'archive' }, run: remove('archive') },
    { act: 'trash', button: { label: 'Move to Trash', icon: 'trash-2' }, run: remove('trash') },
    { act: 'unread', button: { label: 'Mark as unread', icon: 'mail' }, run: () => applyMailOp('unread', keys) },
    {
      act: 'star',
      button: { label: starred ? 'Unstar' : 'Star', icon: 'star', pressed: starred },
      run: () => applyMailOp(starred ? 'unstar' : 'star', keys),
    },
    { act: 'label', button: { label: 'Label…', icon: 'tag' }, run: file('label') },
    { act: 'move', button: { label: 'Move to…', icon: 'folder-input' }, run: file('move') },
    { act: 'snooze', button: { label: 'Snooze…', icon: 'clock' }, run: (anchor) => pickAndSnooze(anchor, keys) },
    { act: 'read', run: () => applyMailOp('read', keys) },
    { act: 'reply', run: () => reply('reply') },
    { act: 'replyAll', run: () => reply('reply-all') },
    { act: 'forward', run: () => reply('forward') },
  ];
}

/** Runs the action of a key in a reader; false when it has none. Pickers open at the button of their action. */
export function runReaderKey(reader: ShownReader, element: HTMLElement, key: MailKeyAction): boolean {
  if (key === 'undo') return undoLastMailOp();
  const action = readerActions(reader).find(({ act }) => act === key);
  action?.run(element.querySelector<HTMLElement>(`[data-act="${key}"]`) ?? element);
  return action !== undefined;
}

export function threadMenu(thread: string): readonly MenuEntry[] {
  return [
    { label: 'Save to vault', icon: 'folder-input', run: () => void saveThreadToVault(thread, false) },
    { label: 'Save to vault with attachments', icon: 'paperclip', run: () => void saveThreadToVault(thread, true) },
    { label: 'Create task', icon: 'check', run: () => void createTaskFromThread(thread) },
    'sep',
    { label: 'Open in new tab', icon: 'mail-open', run: () => openMailThread(thread) },
    { label: 'Copy link', icon: 'link', run: () => void copyToClipboard(mailThreadLink(thread)) },
  ];
}

/** The three ways to answer a message, as cards and the reply bar offer them. Each icon is named like its mode. */
export const replyModes = [
  { mode: 'reply', label: 'Reply' },
  { mode: 'reply-all', label: 'Reply all' },
  { mode: 'forward', label: 'Forward' },
] as const;
