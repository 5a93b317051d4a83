/*
 * Exercises the mail through the same door a page uses: a host over files in memory, a connected
 * page, and calls to "host.mail" and its neighbours. Almost every test starts with `open`, which
 * writes a mailbox as the demo file, connects a page and hands back short helpers, so no store
 * outlives its test. Answers come back directly, while work that finishes later, such as sending,
 * fetching and syncing, is seen only in the pushed events, which a test has to await before it
 * looks at the result.
 */
import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import type { AnswerOf, ArgumentsOf } from '../../../src/bridge/records/contract';
import type { MailEvent, MailOpVerb } from '../../../src/bridge/records/mail';
import type { MailStoreCalls, MailStoreRequests } from '../../../src/bridge/records/mailMethods';
import { largeMailbox, smallMailbox } from '../../../tests/support/smallMailbox';
import { createHost } from '../createHost';
import type { Person, SetUpArea } from '../host';
import { memoryFiles } from '../memoryFiles';
import { mailboxPath } from './mailboxFile';

type Methods = MailStoreCalls & MailStoreRequests;

/**
 * With null for the mailbox no file is written, so the host finds none. `notSetUp` and `person` go
 * to the connection, where "mail" in `notSetUp` selects a store apart from the shared one.
 */
function open(mailbox: object | null = smallMailbox, notSetUp: SetUpArea[] = [], person: Person = null) {
  const files = memoryFiles();
  if (mailbox) files.write(mailboxPath, new TextEncoder().encode(JSON.stringify(mailbox)));
  const events: unknown[] = [];
  const host = createHost(files);
  const page = host.connect(person, (_, event) => events.push(event), false, notSetUp);
  // The round trip through JSON leaves only what JSON can carry: an undefined among the arguments
  // arrives as null, and the host turns that back into undefined before it calls the method.
  const mail = <Name extends keyof Methods>(method: Name, ...args: ArgumentsOf<Methods[Name]>) =>
    page.call('host.mail', [method, JSON.parse(JSON.stringify(args))]) as AnswerOf<Methods[Name]>;
  return {
    host,
    page,
    mail,
    listed: (view: string) => mail('threads', view, null, null, 100).rows.map(({ key }) => key),
    // Events are gathered from the start and never cleared, so one that came before this call
    // counts too. A part of the event is enough to match, and the wait gives up after 20 seconds.
    told: (event: Partial<MailEvent>) =>
      vi.waitFor(() => expect(events).toContainEqual(expect.objectContaining(event)), 20_000),
    // Sending takes two steps: the request answers an approval and the hash of what would go out,
    // and the approval must give that hash back. A refusal comes as the answer's `error`, so
    // callers compare the answer.
    send(key: string, at = Date.now()) {
      const { approval, hash } = mail('requestSend', key);
      return mail('approveSend', approval, hash, at);
    },
  };
}

/**
 * The order matters, since tests compare whole lists: filing "t_hut" away has to leave exactly
 * `inbox.slice(1)`.
 */
const inbox = ['t_hut', 't_news', 't_labels', 't_missing'];
/**
 * The `req` comes back in the "auth-done" event, which is how a test knows its own request.
 */
const imapAdd = (address: string) => [{ t: 'imap-add', req: 'r', address, display_name: 'I', password: 'secret' }];

// The expected list holds all 200 conversations, so the two archived ones must have been on the
// first page already. A cursor that merely counted 100 rows would then start the second page two
// rows too late.
test('pages hold every conversation once, also when rows go in between', () => {
  const { mail } = open(largeMailbox(200));
  const first = mail('threads', 'inbox', null, null, 100);
  mail('applyOp', 'archive', ['t_1', 't_100'], null);
  const second = mail('threads', 'inbox', null, first.next, 100);
  expect([...first.rows, ...second.rows].map(({ key }) => key)).toEqual(
    largeMailbox(200).threads.map(({ key }) => key),
  );
  expect(second.next).toBeNull();
});

// "CAKE" finds only "t_hut" although "t_spam" matches the word as well, because spam is left out
// until the query has an "in:" term. A place that no mailbox bears finds nothing instead of being
// ignored.
test.each([
  ['CAKE', ['t_hut']],
  ['in:spam cake', ['t_spam']],
  ['in:inbox is:unread', ['t_hut', 't_news']],
  ['in:"Old Bills" is:starred', ['t_bill']],
  ['has:attachment tomas', ['t_hut']],
  ['"beans now"', ['t_news']],
  ['in:nowhere', []],
])('searching for %s', (query, keys) => {
  expect(
    open()
      .mail('searchThreads', query, null, null, 100)
      .rows.map(({ key }) => key),
  ).toEqual(keys);
});

// The snooze ends 100 days ahead, so that it can't run out while the test looks at the lists.
test.each<[MailOpVerb, object | null, string]>([
  ['archive', null, 'mailbox:2'],
  ['trash', null, 'trash'],
  ['snooze', { until: Date.now() + 100 * 86_400_000 }, 'snoozed'],
  ['move', { mailbox: 4 }, 'spam'],
])('%s takes a conversation out of the inbox, and undo brings back only that', (verb, args, view) => {
  const { mail, listed } = open();
  const { op = '' } = mail('applyOp', verb, ['t_hut'], args as null);
  expect([listed('inbox'), listed(view)[0]]).toEqual([inbox.slice(1), 't_hut']);
  // The star is set between the operation and its undoing. Were the undo to put back the whole
  // message, the star would be lost and the check of "starred" below would fail.
  mail('applyOp', 'star', ['m_hut_1'], null);
  mail('undoOp', op);
  expect([listed('inbox'), listed('sent'), listed('starred')[0]]).toEqual([inbox, ['t_hut'], 't_hut']);
  expect(() => mail('undoOp', op)).toThrow(/^mail_not_found: /);
});

// The mailbox of a move is looked up in the account of each conversation. "t_hut" comes first in
// the keys, so it would have left the inbox already if changes were made one by one.
test('an operation that fails for one key changes none', () => {
  const { mail, listed } = open();
  expect(() => mail('applyOp', 'move', ['t_hut', 't_labels'], { mailbox: 2 })).toThrow(/^mail_/);
  expect(listed('inbox')).toEqual(inbox);
});

// Without permission the picture's address is listed in `remote`; with it the list is empty and a
// drawn "data:" picture takes its place. `quoteAt` is an offset into the text that includes the
// line naming the writer. A body in state "none" has no text until the "changed" event for its
// conversation has come.
test('bodies hold back remote pictures, fold quotes, and come when fetched', async () => {
  const { mail, page, told } = open();
  expect(mail('body', 'm_news_1', false, '').remote).toEqual(['https://seeds.example/beans.png']);
  expect(mail('body', 'm_news_1', true, '')).toMatchObject({ remote: [], html: expect.stringContaining('src="data:') });
  const { text, quoteAt } = mail('body', 'm_hut_2', false, '');
  expect(text.slice(quoteAt)).toBe('Mira wrote:\n> Who brings the cake?');
  expect(mail('body', 'm_missing_1', false, '').state).toBe('none');
  page.call('host.mailControl', [{ t: 'fetch-body', message: 'm_missing_1' }]);
  await told({ t: 'changed', threads: ['t_missing'] });
  expect(mail('body', 'm_missing_1', false, '').text).toBe('I have it.');
});

// The text tries three ways in: a Markdown picture, an HTML tag and an embedded note. It is
// rendered again as a note, since that is where a saved conversation would take effect. The
// subject "../a:\nb" must lose its path, colon and line break to become "a b".
test("a saved conversation has a plain name, and a stranger's words do nothing in it", () => {
  const messages = [{ from: 'x@y.example', text: '![a](https://x.example/a.png) <img src=x> ![[Secret]]' }];
  const { mail, page } = open({ ...largeMailbox(0), threads: [{ key: 't_x', subject: '../a:\nb', messages }] });
  const { stem, text } = mail('threadMarkdown', 't_x', {});
  expect(stem).toBe('a b');
  expect(page.call('renderText', [text, ''])).not.toMatch(/<img|orvu-embed/);
});

test('a reply to all goes out as it was written, once, into its conversation', async () => {
  const { mail, send, told } = open();
  const key = mail('createDraft', { account: 'acc_home', mode: 'reply-all', replyTo: 'm_hut_3' });
  expect(mail('draft', key)).toMatchObject({ subject: 'Re: The hut', to: [{ name: 'Mira' }], cc: [{ name: 'Tomas' }] });
  // Both files bear the same name, so the second one has to be renamed to "a 2.pdf" to stay apart
  // from the first.
  for (const bytes of ['YQ==', 'Yg==']) mail('addDraftFile', key, null, bytes, 'a.pdf');
  // The 4 is reached with the fourth call that writes this draft: its creation, two files and this
  // update.
  expect(mail('updateDraft', key, { bodyMd: '**Thanks**' })).toBe(4);
  const { html } = mail('renderDraft', key);
  expect(html).toMatch(/<strong>Thanks.*Here is the list/s);
  expect(send(key)).toEqual({ ok: true });
  // Repeating the send answers ok again but must not send twice: the conversation ends with four
  // messages, the last being "m_hut_4".
  expect(send(key)).toEqual({ ok: true });
  await told({ t: 'sent' });
  expect(
    mail('thread', 't_hut')
      ?.messages.at(-1)
      ?.attachments.map(({ filename }) => filename),
  ).toEqual(['a.pdf', 'a 2.pdf']);
  expect(mail('body', 'm_hut_4', false, '').html).toBe(html);
  expect(mail('thread', 't_hut')?.messages).toHaveLength(4);
  expect(() => mail('cancelSend', key)).toThrow(/^mail_gone/);
});

// The second `send` replaces the time of the first, so the draft is still queued, a day ahead.
// Editing a queued draft puts it back to "editing", and the "send-failed" event is how pages learn
// that it won't go out.
test('a scheduled send can be given another time, and a change takes it back and says so', async () => {
  const { mail, send, told } = open();
  const later = Date.now() + 86_400_000;
  send('d_note');
  send('d_note', later);
  mail('applyOp', 'star', ['t_hut'], null);
  await told({ t: 'op' });
  expect(mail('drafts', ['queued'], null)).toMatchObject([{ key: 'd_note', sendAt: later }]);
  mail('updateDraft', 'd_note', { bodyMd: 'Keep it.' });
  await told({ t: 'send-failed', draft: 'd_note' });
  expect(mail('drafts', ['editing'], 'acc_home')).toMatchObject([{ key: 'd_note' }]);
});

// There are two kinds of failure. A draft without recipients is refused at once in the answer; one
// to a domain in "invalid", a name reserved never to exist, is accepted first and fails later with
// an event.
test('a cancelled send stays a draft, and one that fails says why', async () => {
  const { mail, send, told } = open();
  send('d_note');
  mail('cancelSend', 'd_note');
  const key = mail('createDraft', { account: 'acc_home', mode: 'new' });
  expect(send(key).error).toMatch(/^mail_no_recipients/);
  expect(mail('counts', null).approvalsPending).toBe(1);
  mail('updateDraft', key, { to: [{ addr: 'a@b.invalid' }] });
  send(key);
  await told({ t: 'send-failed', draft: key });
  expect(mail('drafts', ['editing', 'failed'], 'acc_home').map(({ state }) => state)).toEqual(['failed', 'editing']);
});

// The hash is taken before the file is added, so it stands for a draft that no longer exists and
// the approval is refused. Once denied, even the current hash releases nothing.
test("an agent's draft that changed after it was shown is not released, and can be denied", () => {
  const { mail } = open();
  const key = mail('approvals', 'pending')[0]?.key ?? '';
  const shown = mail('draftHash', 'd_asked');
  mail('addDraftFile', 'd_asked', null, 'YQ==', 'more.txt');
  expect(mail('approveSend', key, shown, 0).error).toMatch(/^mail_changed/);
  mail('deny', key, null);
  expect(mail('approveSend', key, mail('draftHash', 'd_asked'), 0).ok).toBe(false);
  expect(mail('activity', 1, null)).toMatchObject([{ actor: 'helper', result: 'denied' }]);
});

// "win" has to find nobody, which keeps senders of spam from being suggested as recipients.
test('contacts put those first whom one writes to, and leave out spam', () => {
  const { mail } = open();
  expect(mail('contacts', 'post.', 8).map(({ name }) => name)).toEqual(['Mira', 'Tomas']);
  expect(mail('contacts', 'win', 8)).toEqual([]);
});

test('the first sync brings a message', async () => {
  const { page, told, listed } = open();
  page.call('host.mailControl', [{ t: 'sync-now', account: null }]);
  await told({ t: 'changed' });
  expect(listed('inbox')).toEqual(['t_arrived', ...inbox]);
});

// The page with "mail" not set up starts with no accounts although the file has some. Restoring
// the offered address uses the offer up, as the account now exists. The last line connects a page
// without that mark and finds the file's accounts unchanged by all this.
test('the first steps have a store of their own, where accounts are added and restored', async () => {
  const { host, page, mail, told, listed } = open(smallMailbox, ['mail'], 'first');
  expect([mail('accounts'), mail('meta', 'onboarded')]).toEqual([[], null]);
  page.call('host.mailControl', imapAdd('me@new.example'));
  await told({ t: 'auth-done', req: 'r' });
  expect(page.call('host.mailBackupRestoreOffer', ['ines@old.example'])).toEqual({ ok: true });
  expect([listed('inbox').length, page.call('host.mailBackupSync', [])]).toEqual([2, { offers: [] }]);
  expect(host.connect(null, () => {}).call('host.mail', ['accounts', []])).toMatchObject(smallMailbox.accounts);
});

test('nothing is made up without a mailbox file, and a newer file is refused', async () => {
  const { page, mail, told } = open(null);
  page.call('host.mailControl', imapAdd('me@new.example'));
  await told({ t: 'auth-error', code: 'mail_offline' });
  expect(mail('accounts')).toEqual([]);
  expect(() => open({ v: 2 }).page.call('host.mailStoreOpen', [])).toThrow(/^mail_store_too_new: /);
});

test('the demo mailbox has something in every view', () => {
  // The path is relative, so the tests have to run from the folder that holds "demo-vault".
  const { mail, listed } = open(JSON.parse(readFileSync(`demo-vault/${mailboxPath}`, 'utf8')));
  for (const view of ['inbox', 'starred', 'snoozed', 'sent', 'spam', 'trash'])
    expect(listed(view), view).not.toEqual([]);
  expect(mail('threads', 'inbox', 'acc_museum', null, 1).rows).toMatchObject([
    { needsApproval: true, draft: 'helper' },
  ]);
});
