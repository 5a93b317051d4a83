/*
 * Drives the mail screen by clicks, typed keys and dispatched key actions over a mailbox of sample
 * conversations, and checks both what is drawn and what the store holds. The page is started once;
 * before each test the host, the toast, two preferences and the mailbox are set back, so that no
 * test builds on another. rowKeys tells what the list draws, while askMailStore and keysIn ask the
 * store itself. failMailMethod and host.answer replace single answers until host.reset, which the
 * tests call midway to let a second try succeed.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { dispatchMailKey } from '../../src/mail/mailKeys';
import { bumpMail } from '../../src/mail/mailState';
import { openMailLink } from '../../src/mail/routes';
import type { MailKeyAction } from '../../src/shared/shortcuts/appShortcuts';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { patchPreferences } from '../../src/state/settings/preferences';
import { button, mailFrame, openMail, openThread, rowKeys } from '../support/mailScreen';
import { largeMailbox } from '../support/smallMailbox';
import { answerMailMethod, askMailStore, failMailMethod, giveMailbox, pushMailEvent } from '../support/testMailbox';
import { startPage } from '../support/testPage';

const inbox = ['t_hut', 't_news', 't_labels', 't_missing'];
const toastText = () => currentToast.value?.text;
const keysIn = (view: string) => askMailStore('threads', view, null, null, 100).rows.map(({ key }) => key);
const menuItem = (name: string) => page.getByRole('menuitem', { name, exact: true });
/**
 * Runs the actions one after the other without a key event or a pause between them, and returns
 * for each whether it did something, as the test with two undos shows.
 */
const keys = (...actions: MailKeyAction[]) => actions.map(dispatchMailKey);
const list = () => page.getByRole('listbox').element();

beforeAll(async () => {
  await giveMailbox();
  startPage();
});

beforeEach(async () => {
  // The reset comes first, so that a failure or answer set by the last test can't meet the new
  // mailbox. With manual, opening a conversation marks nothing as read; tests about marking choose
  // another value.
  host.reset();
  dismissToast();
  patchPreferences({ mailMarkRead: 'manual', mailConversations: true });
  await giveMailbox();
});

async function openInbox(): Promise<void> {
  await openMail('inbox');
  await expect.poll(rowKeys).toEqual(inbox);
}

test('a conversation is opened, archived, and brought back by Undo, at the second try too', async () => {
  await openInbox();
  await page.getByText('The hut').click();
  await expect.element(page.getByText('Here is the list.', { exact: true })).toBeVisible();
  await button('Archive').click();
  await expect.poll(toastText).toBe('Archived');
  expect(rowKeys()).toEqual(inbox.slice(1));
  // The toast shows only what follows the code and its colon, here Busy. The failed attempt must
  // not use up the Undo: after the reset the same operation is undone by a second click.
  failMailMethod('undoOp', 'mail_io: Busy');
  await button('Undo').click();
  await expect.poll(toastText).toBe('Busy');
  host.reset();
  await button('Undo').click();
  await expect.poll(rowKeys).toEqual(inbox);
});

test('"back" closes a conversation over its list, and nothing more', async () => {
  await openInbox();
  await page.getByText('The hut').click();
  await expect.element(button('Back')).toBeVisible();
  expect(orvuContent.dismissOverlay()).toBe(true);
  await expect.element(button('Back')).not.toBeInTheDocument();
  expect(orvuContent.dismissOverlay()).toBe(false);
});

test('"Mark as unread" right after opening holds', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const unread = (thread: string) => askMailStore('thread', thread)?.messages.some((message) => message.unread);
  patchPreferences({ mailMarkRead: 'delay' });
  await openThread('t_news');
  (button('Mark as unread').element() as HTMLElement).click();
  vi.advanceTimersByTime(5000);
  expect(unread('t_news')).toBe(true);
  // The counterpart: t_hut is unread at first and gets read within the same five seconds. Without
  // it, the check above would pass even if the delay never marked anything.
  await openThread('t_hut');
  vi.advanceTimersByTime(5000);
  expect(unread('t_hut')).toBe(false);
});

test('a long conversation opens at what is new in it', async () => {
  const messages = Array.from({ length: 40 }, (_, index) => ({ text: `No. ${index + 1}`, unread: index === 29 }));
  await giveMailbox({ threads: [{ key: 't_long', subject: 'Long', messages }] });
  await openThread('t_long');
  await expect.element(page.getByText('No. 30', { exact: true })).toBeInViewport();
});

test('the arrow keys and single letters work in the list', async () => {
  await openInbox();
  document.querySelector<HTMLElement>('.orvu-mail-row')?.focus();
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(page.getByRole('option', { name: /Seeds/ })).toHaveFocus();
  await userEvent.keyboard('e');
  await expect.poll(rowKeys).toEqual(inbox.filter((key) => key !== 't_news'));
});

test('by keys alone one conversation after the other is read and put away, and one is answered', async () => {
  await openInbox();
  const row = (name: RegExp) => page.getByRole('option', { name });
  const reader = page.getByRole('region', { name: 'Conversation' });
  row(/The hut/)
    .element()
    .focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(reader).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(row(/The hut/)).toHaveFocus();
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await expect.element(reader).toHaveFocus();
  button('Archive').element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.poll(rowKeys).toEqual(['t_hut', 't_labels', 't_missing']);
  // The row of t_news is gone together with its focus, which has to land on the row that took its
  // place; otherwise the next Enter would not open t_labels.
  await expect.poll(() => document.activeElement?.getAttribute('data-key')).toBe('t_labels');
  await userEvent.keyboard('{Enter}');
  await expect.element(reader).toHaveFocus();
  button('Reply').element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('textbox', { name: 'Message' })).toHaveFocus();
  await userEvent.keyboard('Thanks{Control>}{Enter}{/Control}');
  await expect.element(reader).toHaveFocus();
});

test('chips and the search field change the view and stay in its account', async () => {
  await openMail('inbox@acc_home');
  await page.getByRole('radio', { name: 'Unread' }).click();
  await expect.poll(rowKeys).toEqual(['t_hut', 't_news']);
  await expect.element(page.getByRole('heading', { name: 'Inbox' })).toBeVisible();
  await page.getByLabelText('Search email').fill('ready');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('No results')).toBeVisible();
  // This takes back the search but not the chip, as the two unread rows return. The second call
  // finds nothing to close, so a chosen chip doesn't count as an overlay.
  expect(orvuContent.dismissOverlay()).toBe(true);
  await expect.poll(rowKeys).toEqual(['t_hut', 't_news']);
  expect(orvuContent.dismissOverlay()).toBe(false);
});

test('a long list loads page after page, keeps them over a revision, and is where it was left after a conversation and another screen', async () => {
  await giveMailbox(largeMailbox(250));
  await openMail('inbox');
  await expect
    .poll(() => {
      list().scrollTop = list().scrollHeight;
      return rowKeys().at(-1);
    })
    .toBe('t_250');
  expect(rowKeys().length).toBeLessThan(60);
  await page.getByText('Conversation 248', { exact: true }).click();
  // Starring changes the store while the list lies behind the conversation. If that made the list
  // start again from its first page, conversation 250 would be missing after Back.
  await button('Star').click();
  await button('Back').click();
  await expect.element(page.getByText('Conversation 250', { exact: true })).toBeInViewport();

  await page.getByText('Conversation 248', { exact: true }).click();
  // Taken while conversation 248 is open over the scrolled list, so it has to carry both. Unstar
  // shows that the starred conversation is open again, and Back that the list has its old place.
  const view = orvuContent.viewState();
  await openMail('drafts');
  orvuContent.mount({ path: 'inbox', surface: 'mail', editable: true, view });
  await expect.element(button('Unstar')).toBeVisible();
  await button('Back').click();
  await expect.element(page.getByText('Conversation 250', { exact: true })).toBeInViewport();
});

// The first next puts the cursor on the first row, so two of them reach t_news, and t_labels below
// takes the cursor after archiving. In the second case five moves in a list of four stop at
// t_missing; nothing is below it, so the cursor goes up to t_labels.
test.each<[string, MailKeyAction[], string]>([
  ['the row below', ['next', 'next'], 't_labels'],
  ['the row above the last', ['next', 'next', 'next', 'next', 'next'], 't_labels'],
])('archiving by key moves the cursor to %s', async (_, moves, cursor) => {
  await openInbox();
  keys(...moves, 'archive');
  await expect.poll(() => rowKeys().length).toBe(3);
  expect(list().querySelector('[tabindex="0"]')?.getAttribute('data-key')).toBe(cursor);
  expect(keys('undo', 'undo')).toEqual([true, false]);
});

test('keys act on the open conversation, also when it has left the list by being read', async () => {
  patchPreferences({ mailMarkRead: 'open' });
  await openInbox();
  await page.getByRole('radio', { name: 'Unread' }).click();
  await expect.poll(() => rowKeys().length).toBeGreaterThan(1);
  const [read, next] = rowKeys();
  // Opening marks the first conversation as read at once, so it drops out of the unread list while
  // it is still open. The star and the archiving must reach it and not the row that moved up,
  // which is why that one is checked to be in the inbox still.
  keys('next', 'open');
  await expect.poll(rowKeys).not.toContain(read);
  keys('star', 'archive');
  await expect.poll(() => keysIn('inbox')).not.toContain(read);
  expect(keysIn('inbox')).toContain(next);
  expect(keysIn('starred')).toContain(read);
  await expect.poll(rowKeys).toContain(next);
});

test('in a list of single messages the cursor stays on the opened one', async () => {
  patchPreferences({ mailConversations: false });
  await openMail('inbox');
  await expect.poll(rowKeys).toContain('m_hut_3');
  // The rows are messages here, so the star must fall on m_hut_3 alone and leave the two earlier
  // messages of t_hut as they were.
  keys('next', 'open', 'back', 'star');
  expect(askMailStore('thread', 't_hut')?.messages.map(({ starred }) => starred)).toEqual([false, false, true]);
});

test('a bulk move into a new folder takes only the conversations of its account', async () => {
  await openInbox();
  // Selects t_hut and t_labels, which belong to different accounts. The new folder is made in one
  // of them, so only t_hut moves, and t_labels stays in the inbox though the selection is cleared.
  keys('next', 'select', 'next', 'next', 'select');
  await button('Move…').click();
  await page.getByPlaceholder('Move to…').fill('Trips');
  await userEvent.keyboard('{Enter}');
  await expect.poll(toastText).toBe('Moved to Trips');
  await expect.poll(rowKeys).toEqual(inbox.slice(1));
  await expect.element(page.getByText('2 selected')).not.toBeInTheDocument();
});

test('a checked conversation that another device puts away is no longer among the checked', async () => {
  await openInbox();
  keys('next', 'select', 'next', 'select');
  await expect.element(page.getByText('2 selected')).toBeVisible();
  // Goes to the store directly, and bumpMail then makes the page read it again, as after a change
  // from elsewhere. The selection has to drop t_news, or Trash would move it out of the archive:
  // four rows less one archived and one trashed leave two.
  askMailStore('applyOp', 'archive', ['t_news'], null);
  bumpMail();
  await expect.element(page.getByText('1 selected')).toBeVisible();
  await button('Trash').click();
  await expect.poll(rowKeys).toHaveLength(2);
  expect(keysIn('trash')).not.toContain('t_news');
});

test('snoozing takes no time in the past', async () => {
  await openThread('t_hut');
  await button('Snooze…').click();
  await menuItem('Pick date and time…').click();
  await page.getByLabelText('Pick date and time…').fill('2001-01-01T08:00');
  await expect.element(button('Snooze')).toBeDisabled();
  await page.getByLabelText('Pick date and time…').fill('2099-01-01T08:00');
  await button('Snooze').click();
  expect(keysIn('snoozed')).toEqual(['t_hut']);
});

test('a wide view shows the reader beside the list, and it moves on after archiving', async () => {
  await page.viewport(760, 844);
  onTestFinished(() => page.viewport(390, 844));
  await openInbox();
  await expect.element(page.getByText('Select a conversation')).toBeVisible();
  keys('next', 'archive');
  await expect.element(page.getByRole('heading', { name: 'Seeds of the month' })).toBeVisible();
  await expect.poll(toastText).toBe('Archived');
});

test('a message that is marked as read while it is being read stays open', async () => {
  // Makes m_hut_1 unread again, so that opening has something to mark. The marking must neither
  // fold the message away nor show a toast, since it was not asked for by hand.
  askMailStore('applyOp', 'unread', ['m_hut_1'], null);
  patchPreferences({ mailMarkRead: 'open' });
  await openThread('t_hut');
  await expect.poll(() => askMailStore('thread', 't_hut')?.messages.some(({ unread }) => unread)).toBe(false);
  await expect.element(page.getByRole('article').getByText('Who brings the cake?')).toBeVisible();
  expect(toastText()).toBeUndefined();
});

test('a message that comes in below leaves the one that is being read open, and is not what "Reply" answers', async () => {
  const from = (sender: string, text: string) => ({ from: `${sender} <${sender}@post.example>`, text });
  // Sixty lines push the later message below the visible part, so the reader is still at the first
  // one when the second comes in.
  const mira = from('mira', 'Are you coming?\n'.repeat(60));
  await giveMailbox({ threads: [{ key: 't_party', subject: 'Party', messages: [mira] }] });
  await openThread('t_party');
  await giveMailbox({
    threads: [{ key: 't_party', subject: 'Party', messages: [mira, from('tomas', 'Who are you all?')] }],
  });
  await expect.element(page.getByText('Who are you all?')).toBeInTheDocument();
  await expect.element(page.getByText('Are you coming?').first()).toBeVisible();
  const answered = () => askMailStore('drafts', ['editing'], null).map(({ to }) => to[0]?.name);
  keys('reply');
  await expect.poll(answered).toEqual(['mira']);
  page.getByText('Who are you all?').element().scrollIntoView();
  // Which message is in view may be noticed only some time after the scroll, so reply is repeated
  // until it goes to the second sender. Early tries can still answer the first one, which is why
  // the list is only checked to contain tomas.
  await expect
    .poll(() => {
      keys('reply');
      return answered();
    })
    .toContain('tomas');
});

test('"Reply" answers the last message also when the conversation came only at the second try', async () => {
  // Unlike in the test above, both messages are there from the start. The first is unread and
  // fills the screen, yet the reply has to go to the last, even though the first reading of the
  // conversation failed.
  const mira = { from: 'mira <mira@post.example>', text: 'Are you coming?\n'.repeat(60), unread: true };
  const tomas = { from: 'tomas <tomas@post.example>', text: 'Bring a cake' };
  await giveMailbox({ threads: [{ key: 't_party', subject: 'Party', messages: [mira, tomas] }] });
  failMailMethod('thread', 'mail_io: Busy');
  orvuContent.mount({ path: 't_party', surface: 'mail-thread', editable: true });
  await expect.element(button('Retry')).toBeVisible();
  host.reset();
  await button('Retry').click();
  await expect.element(page.getByText('Are you coming?').first()).toBeVisible();
  keys('reply');
  await expect.poll(() => askMailStore('drafts', ['editing'], null).map(({ to }) => to[0]?.name)).toEqual(['tomas']);
});

test('remote pictures come only when asked for, and links open outside', async () => {
  await openThread('t_news');
  const { content } = await mailFrame();
  expect(content.images[0]?.src).toBe('');
  await button('Load images').click();
  await expect.poll(() => content.images[0]?.naturalWidth).toBeGreaterThan(0);
  content.links[0]?.click();
  expect(host.calls.find(({ method }) => method === 'host.openExternal')?.args).toEqual([
    'https://seeds.example/beans',
  ]);
});

test('"Always load" shows the pictures also where the host goes on marking them', async () => {
  // Read before the sender is allowed, so it still marks the pictures as withheld; from the answer
  // below on, the host repeats it whatever the page has chosen.
  const withheld = askMailStore('body', 'm_news_1', false, '');
  await openThread('t_news');
  const { content } = await mailFrame();
  answerMailMethod('body', () => ({ ...withheld }));
  // Held open to show that the button goes as soon as the choice is made and not only when the
  // pictures arrive.
  const sources = Promise.withResolvers<string[]>();
  host.answer('host.mailImages', () => sources.promise);
  await button('Always load from news@seeds.example').click();
  await expect.element(button('Load images')).not.toBeInTheDocument();
  sources.resolve(['data:,beans']);
  await expect.poll(() => content.images[0]?.src).toBe('data:,beans');
});

test('a link to a conversation in a vault without mail finds nothing', async () => {
  await giveMailbox({ accounts: [], threads: [] });
  orvuContent.mount({ path: 't_gone', surface: 'mail-thread', editable: true });
  await expect.element(page.getByText('Nothing here')).toBeVisible();
});

test('a missing body is downloaded, and one that failed to be read is read again', async () => {
  await openThread('t_missing');
  await button('Download').click();
  await expect.element(page.getByText('I have it.')).toBeVisible();

  failMailMethod('body', 'mail_io: The disk is busy');
  await openThread('t_labels');
  host.fail('host.mailControl', 'gone');
  await button('Retry').click();
  await expect.element(page.getByText('The disk is busy', { exact: true })).toBeVisible();
  host.reset();
  await button('Retry').click();
  await expect.element(page.getByText('When are they ready?')).toBeVisible();
});

test('a conversation is saved with its files, and never over an earlier note', async () => {
  await openThread('t_hut');
  const save = async () => {
    // A toast left from the first save would match the pattern at once and give back its path
    // before the second save is done.
    dismissToast();
    await button('More').click();
    await menuItem('Save to vault with attachments').click();
    await expect.poll(toastText).toMatch(/^Saved to mail\//);
    return toastText()?.slice('Saved to '.length) ?? '';
  };
  const first = await save();
  expect(host.files.read(first)).toMatch(/Here is the list.*list\.txt/s);
  expect(await save()).toBe(first.replace('.md', ' 2.md'));
});

test("a task links to its conversation, whatever a stranger's subject says", async () => {
  await giveMailbox({ threads: [{ key: 't_a', subject: 'a](x) ![b\nc', messages: [{ text: 'x' }] }] });
  await openThread('t_a');
  const opened = host.events.next('navigate');
  await button('More').click();
  await menuItem('Create task').click();
  const { target } = (await opened) as { target: string };
  // The subject is made of Markdown signs and a line break: the brackets and the exclamation mark
  // come out escaped and the break as a space, so the link text can't end early.
  expect(host.files.read(target)).toContain('\n[a\\](x) \\!\\[b c](orvu://mail/t/t_a)\n');
});

test('a reply answers from the account that the mail came to', async () => {
  await openThread('t_labels');
  await button('Reply').click();
  const replies = askMailStore('thread', 't_labels')?.drafts.filter(({ origin }) => origin === 'user');
  expect(replies?.map(({ key }) => askMailStore('draft', key)?.account)).toEqual(['acc_work']);
});

// A slash at the end and spaces around the link are accepted, and a message link leads to its
// conversation. t_hut is open already, so its link succeeds without navigating; an unknown message
// and a malformed key return false.
test.each([
  ['orvu://mail/t/t_news/', true, ['t_news']],
  [' orvu://mail/m/m_labels_1 ', true, ['t_labels']],
  ['orvu://mail/t/t_hut', true, []],
  ['orvu://mail/m/m_unknown', false, []],
  ['orvu://mail/t/t-hut', false, []],
])('the link %s', async (link, leadsSomewhere, targets) => {
  await openThread('t_hut');
  expect(openMailLink(link)).toBe(leadsSomewhere);
  const asked = host.events.all.filter(({ name }) => name === 'navigate').map(({ payload }) => payload);
  expect(asked).toEqual(targets.map((target) => ({ target, kind: 'mail-thread' })));
});

test('an operation that fails says so, at once or when the server has refused', async () => {
  await openThread('t_hut');
  failMailMethod('applyOp', 'mail_locked: It is locked');
  keys('star');
  expect(toastText()).toBe("Couldn't star: It is locked");
  // Accepts the operation under the id late, which the event below then reports as failed. The
  // toast must still know which action that id stood for, and says unknown error because the event
  // carries no reason.
  host.answer('host.mail', (method: string) => (method === 'applyOp' ? { ops: ['late'] } : askMailStore('accounts')));
  keys('unread');
  host.reset();
  await pushMailEvent({ t: 'op', op: 'late', state: 'failed' });
  expect(toastText()).toBe("Couldn't mark as unread: unknown error");
});

test.each([
  ['threads', 'inbox', 'mail', 'Broken', 'Retry'],
  ['thread', 't_hut', 'mail-thread', "Couldn't read this conversation.", 'Retry'],
  ['accounts', 'inbox', 'mail', 'Broken', 'Try again'],
] as const)('a store that fails at %s has a way on', async (method, path, surface, text, wayOn) => {
  failMailMethod(method, 'mail_io: Broken');
  await pushMailEvent({ t: 'changed', threads: null });
  orvuContent.mount({ path, surface, editable: true });
  await expect.element(page.getByText(text, { exact: true })).toBeVisible();
  // Fetched while the failure still shows; the reset and the click then follow without a pause in
  // which the button could go away.
  const press = button(wayOn).element() as HTMLElement;
  host.reset();
  press.click();
  await expect.element(page.getByText('The hut')).toBeVisible();
});

test('a runner that has ended, or is held by another program, says so above the list', async () => {
  await openInbox();
  await host.push('mailExit', { code: 1 });
  await expect.element(page.getByText('Fetching email stopped')).toBeVisible();
  host.answer('host.mailRunnerStart', () => ({ state: 'busy' }));
  await button('Try again').click();
  await expect.element(page.getByText('Another program')).toBeVisible();
  host.reset();
  await button('Try again').click();
  await expect.element(button('Try again')).not.toBeInTheDocument();
});
