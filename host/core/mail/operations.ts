/*
 * Files, flags and snoozes messages, and takes such operations back. A verb is first turned into a
 * patch for each message by the `changes` table, then all patches are applied, and what reverses
 * them is kept in the store's `undoSteps` under the operation's id. This split is what makes an
 * operation succeed for all messages or none: refusals happen while the patches are computed,
 * before the first message is touched.
 */
import type { Mailbox, MailOpArgs, MailOpVerb } from '../../../src/bridge/records/mail';
import { waitUntil } from '../schedule';
import type { MailStore } from './MailStore';
import { found, mailFailure } from './mailFailure';
import type { Filing, StoredMessage } from './storedMail';

/** What a verb changes in one message. It may refuse, and changes nothing itself. */
type Change = (message: StoredMessage, store: MailStore, args: MailOpArgs | undefined) => Partial<Filing>;

/**
 * An entry only answers a patch, and an empty one means that the verb doesn't concern this
 * message, such as archiving what isn't in the inbox. An entry that changed the message itself
 * would escape both the undo and the rule of all or none.
 */
const changes: Readonly<Record<Exclude<MailOpVerb, 'folder_create'>, Change>> = {
  archive: (message, store) => (message.folder.role === 'inbox' ? moved(message, role(store, message, 'archive')) : {}),
  unarchive: (message, store) => moved(message, role(store, message, 'inbox')),
  trash: (message, store) => moved(message, role(store, message, 'trash')),
  untrash: (message, store) =>
    message.folder.role === 'trash' ? { folder: message.trashedFrom ?? role(store, message, 'inbox') } : {},
  read: () => ({ unread: false }),
  unread: () => ({ unread: true }),
  star: () => ({ starred: true }),
  unstar: () => ({ starred: false }),
  // A mailbox that is no folder can't hold a message, so moving there archives the message and
  // adds the label.
  move: (message, store, args) => {
    const target = namedMailbox(store, message, args);
    if (target.kind === 'folder') return moved(message, target);
    return { ...moved(message, role(store, message, 'archive')), ...labelled(message, target) };
  },
  label: (message, store, args) => labelled(message, namedMailbox(store, message, args)),
  // Labels are compared as objects, so the store has to hand out the same one each time. If the
  // mailbox is the message's folder, the message goes to the archive, as it must lie somewhere.
  unlabel: (message, store, args) => {
    const target = namedMailbox(store, message, args);
    const labels = message.labels.filter((label) => label !== target);
    return message.folder === target ? { labels, folder: role(store, message, 'archive') } : { labels };
  },
  snooze: (_message, _store, args) => {
    if (!args || !('until' in args)) throw mailFailure('invalid', 'Snoozing needs a time.');
    return { snoozedUntil: args.until };
  },
  unsnooze: () => ({ snoozedUntil: 0 }),
};

function role(store: MailStore, { thread }: StoredMessage, name: NonNullable<Mailbox['role']>): Mailbox {
  return store.roleMailbox(thread.account, name);
}

function namedMailbox(store: MailStore, { thread }: StoredMessage, args: MailOpArgs | undefined): Mailbox {
  // Without a mailbox in the arguments the id is null, which no mailbox matches, so the lookup
  // ends in the same failure as an unknown id.
  const id = args && 'mailbox' in args ? args.mailbox : null;
  const mailbox = store.mailboxes(thread.account).find((candidate) => candidate.id === id);
  if (!mailbox) throw mailFailure('not_found', 'This account has no such mailbox.');
  return mailbox;
}

/** One's own answers stay in Sent when their conversation is filed, unless it is thrown away. */
function moved({ folder, thread }: StoredMessage, target: Mailbox): Partial<Filing> {
  // This comes before the trash case for a reason: trashing a message twice would otherwise note
  // the trash as the place it came from, and "untrash" would leave it there.
  if (folder === target) return { snoozedUntil: 0 };
  if (target.role === 'trash') return { folder: target, trashedFrom: folder, snoozedUntil: 0 };
  // With a received message in the conversation, one's own answer keeps its folder. A conversation
  // of sent messages alone does move, or filing it would have no effect.
  const stays = folder.role === 'sent' && thread.messages.some((other) => other.folder.role !== 'sent');
  return stays ? { snoozedUntil: 0 } : { folder: target, snoozedUntil: 0 };
}

function labelled({ labels }: StoredMessage, label: Mailbox): Partial<Filing> {
  return labels.includes(label) ? {} : { labels: [...labels, label] };
}

/** Makes a change. Answers what takes back just this one, whatever else happens to the message meanwhile. */
function change(message: StoredMessage, patch: Partial<Filing>): () => void {
  // Labels are undone by difference, other fields by their old value. If an operation adds B to
  // [A] and C is added later, undoing takes only B away and leaves [A, C]; putting the old list
  // back would lose C. The old values have to be read before the patch is assigned.
  const { labels = message.labels, ...fields } = patch;
  const before = Object.fromEntries(Object.keys(fields).map((name) => [name, Reflect.get(message, name)]));
  const added = labels.filter((label) => !message.labels.includes(label));
  const removed = message.labels.filter((label) => !labels.includes(label));
  Object.assign(message, patch);
  return () => {
    Object.assign(message, before);
    message.labels = [...new Set([...message.labels.filter((label) => !added.includes(label)), ...removed])];
  };
}

function createFolder(store: MailStore, args: MailOpArgs | undefined): void {
  // Slashes at the end are dropped, so "Bills/" is the folder "Bills", and a name of nothing but
  // slashes is refused as empty.
  const path = args && 'name' in args ? args.name.trim().replace(/\/+$/, '') : '';
  if (!args || !('account' in args) || path === '') throw mailFailure('invalid', 'A folder needs a name.');
  if (store.mailboxes(args.account).some((mailbox) => mailbox.path.toLowerCase() === path.toLowerCase()))
    throw mailFailure('exists', `There is a mailbox “${path}” already.`);
  store.addMailbox(args.account, path, 'folder');
}

/** Applies a verb to conversations and single messages, to all of them or to none. Answers the operation's id. */
export function applyOperation(store: MailStore, verb: MailOpVerb, keys: readonly string[], args?: MailOpArgs): string {
  const op = store.newKey('op');
  if (verb === 'folder_create') {
    // A new folder leaves no undo step, so undoing this id fails as not found.
    createFolder(store, args);
    return op;
  }
  if (!Object.hasOwn(changes, verb)) throw mailFailure('invalid', `Mail can't do “${verb}”.`);
  // The set keeps a message from being changed twice when both it and its conversation are among
  // the keys.
  const messages = new Set(keys.flatMap((key) => store.threads.get(key)?.messages ?? store.message(key)));
  // All patches are made before the first is applied. A verb that refuses for the last key throws
  // here, with every message still as it was.
  const patches = Array.from(messages, (message) => [message, changes[verb](message, store, args)] as const);
  const steps = patches.map(([message, patch]) => change(message, patch));
  store.undoSteps.set(op, () => {
    for (const step of steps) step();
  });
  if (args && 'until' in args) tellWhenAwake(store, args.until);
  return op;
}

/** Lists go by the clock, so the end of a snooze changes nothing in the store: pages only have to look again. */
export function tellWhenAwake(store: MailStore, until: number): void {
  // The inbox takes a message whose snooze time is not after now, so a millisecond past the end it
  // is certain to be listed.
  waitUntil(until + 1, () => store.tell({ t: 'changed', threads: null }));
}

/** Each operation can be taken back once. */
export function undoOperation(store: MailStore, op: string): void {
  // An unknown id and one already undone fail alike, since the step is deleted after its use.
  found(store.undoSteps.get(op), 'step to undo')();
  store.undoSteps.delete(op);
  store.tell({ t: 'changed', threads: null });
  // The row stays in the activity but loses its `op`, so it no longer points to a step that is
  // gone.
  store.activity.forEach(({ op: done, ...row }, index) => {
    if (done === op) store.activity[index] = row;
  });
}
