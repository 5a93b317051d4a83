import { beforeAll, beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { goToStep } from '../../src/mail/accounts/onboarding';
import { parseAgentMailPolicy } from '../../src/mail/approvals/agentPolicy';
import { attachFilesToDraft } from '../../src/mail/drafts/draftFiles';
import { applyMailOp } from '../../src/mail/operations/applyMailOp';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { patchPreferences } from '../../src/state/settings/preferences';
import { button, openMail, openThread } from '../support/mailScreen';
import { smallMailbox } from '../support/smallMailbox';
import { tapMiddle } from '../support/tapAt';
import { answerMailMethod, askMailStore, failMailMethod, giveMailbox, pushMailEvent } from '../support/testMailbox';
import { startPage } from '../support/testPage';

const toastText = () => currentToast.value?.text;
const field = (name: string) => page.getByLabelText(name, { exact: true });
const stored = (key = 'd_note') => askMailStore('draft', key);
const queued = () => askMailStore('drafts', ['queued'], null).map(({ key }) => key);
const changed = () => pushMailEvent({ t: 'changed', threads: null });
const leave = () => orvuContent.mount({ path: 'inbox', surface: 'mail', editable: true });
/** Without waiting in between, so that no delayed save comes first. */
const press = (name: string) => (button(name).element() as HTMLElement).click();

function setSubject(text: string): void {
  const input = field('Subject').element() as HTMLInputElement;
  input.value = text;
  input.dispatchEvent(new Event('input'));
}

function pasteFile(name: string, text = ''): void {
  const clipboardData = new DataTransfer();
  clipboardData.items.add(new File(['x'], name));
  clipboardData.setData('text/plain', text);
  const paste = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true });
  field('Message').element().dispatchEvent(paste);
}

/** "d_note" and "d_other". */
async function giveTwoDrafts(): Promise<void> {
  const [draft] = smallMailbox.drafts;
  await giveMailbox({ drafts: draft ? [draft, { ...draft, key: 'd_other' }] : [] });
}

async function compose(key = 'd_note'): Promise<void> {
  orvuContent.mount({ path: key, surface: 'mail-compose', editable: true });
  await expect.element(field('Message')).toBeVisible();
}

beforeAll(async () => {
  await giveMailbox();
  startPage();
});

beforeEach(async () => {
  host.reset();
  leave();
  dismissToast();
  patchPreferences({ mailMarkRead: 'manual', mailUndoSendSeconds: 30 });
  await giveMailbox();
});

test('Mod-Enter sends all that was typed, the unfinished address too, and Undo takes it back', async () => {
  await compose();
  await field('Message').fill('Please!');
  await field('To').fill('new@post.example');
  await userEvent.keyboard('{Control>}{Enter}{/Control}');
  await expect.poll(queued).toEqual(['d_note']);
  expect(stored()).toMatchObject({ bodyMd: 'Please!', to: [{ name: 'Tomas' }, { addr: 'new@post.example' }] });
  await button('Undo').click();
  expect(queued()).toEqual([]);
});

test.each(['To', 'Cc'])('one tap on "Send" is enough once the only address is whole, in "%s"', async (name) => {
  askMailStore('updateDraft', 'd_note', { to: [] });
  await compose();
  if (name !== 'To') await button(name).click();
  await field(name).fill('new@post');
  await expect.element(button('Send')).toBeDisabled();
  await field(name).fill('new@post.example');
  await button('Send').click();
  await expect.poll(queued).toEqual(['d_note']);
  expect(stored()).toMatchObject({ [name.toLowerCase()]: [{ addr: 'new@post.example' }] });
});

test('sends can still be undone after something else was done and undone, the newest first', async () => {
  await giveTwoDrafts();
  for (const key of ['d_other', 'd_note']) {
    await compose(key);
    await button('Send').click();
    await expect.poll(queued).toContain(key);
  }
  applyMailOp('archive', ['t_hut']);
  expect(toastText()).toBe('Archived');
  await button('Undo').click();
  await expect.poll(toastText).toBe('Sending “My drill”');
  await button('Undo').click();
  expect(queued()).toEqual(['d_other']);
  await button('Undo').click();
  expect(queued()).toEqual([]);
  expect(toastText()).toBeUndefined();
});

test('Undo that comes too late is not offered again', async () => {
  await compose();
  await button('Send').click();
  await expect.poll(queued).toEqual(['d_note']);
  askMailStore('discardDraft', 'd_note');
  await button('Undo').click();
  expect(currentToast.value).toMatchObject({ tone: 'error', action: undefined });
});

test('the first letter in a mail that is about to go out takes it back', async () => {
  const { approval, hash } = askMailStore('requestSend', 'd_note');
  askMailStore('approveSend', approval, hash, Date.now() + 60_000);
  await compose();
  expect(queued()).toEqual(['d_note']);
  setSubject('Wait');
  expect(queued()).toEqual([]);
});

test('two taps send once', async () => {
  await compose();
  press('Send');
  press('Send');
  await expect.poll(toastText).toBe('Sending…');
  expect(host.calls.filter(({ args }) => args[0] === 'requestSend')).toHaveLength(1);
});

test.each([
  ['leaving', leave],
  ['hiding the page', () => dispatchEvent(new Event('pagehide'))],
  [
    'closing a page that can only write by then',
    () => {
      failMailMethod('draft', 'The page is closed');
      dispatchEvent(new Event('pagehide'));
      host.reset();
    },
  ],
])('%s keeps every word', async (_, end) => {
  await compose();
  await field('To').fill('half@typ');
  setSubject('Last words');
  end();
  expect(stored()).toMatchObject({ subject: 'Last words', to: [{ name: 'Tomas' }, { addr: 'half@typ' }] });
});

test('a host that saves meanwhile cuts no address in two', async () => {
  await compose();
  await userEvent.type(field('To'), 'ann@firm.co');
  setSubject('Saved');
  orvuContent.flush();
  expect(stored()?.subject).toBe('Saved');
  await userEvent.type(field('To'), 'm,');
  await expect.poll(() => stored()?.to).toMatchObject([{ name: 'Tomas' }, { addr: 'ann@firm.com' }]);
});

test('a failed save stays pending and holds the send back', async () => {
  await compose();
  failMailMethod('updateDraft', 'mail_io: Disk full');
  setSubject('Newer');
  press('Send');
  await expect.poll(toastText).toBe('Disk full');
  await expect.element(page.getByText('Saving…')).toBeVisible();
  expect(queued()).toEqual([]);
  host.reset();
  await button('Send').click();
  await expect.poll(queued).toEqual(['d_note']);
  expect(stored()?.subject).toBe('Newer');
});

test('a send whose answer is lost counts as taken: it goes out, and can be undone', async () => {
  await compose();
  host.answer('host.mail', (method: 'approveSend', args: never) => {
    const answer = askMailStore(method, ...(args as [never, never, never]));
    if (method === 'approveSend') throw new Error('mail_gone: The runner has ended');
    return answer;
  });
  await button('Send').click();
  await expect.poll(toastText).toBe('Sending…');
  host.reset();
  await button('Undo').click();
  expect(queued()).toEqual([]);
});

test('a change of an agent that crosses a save is shown instead of sent', async () => {
  await compose();
  setSubject('Mine');
  askMailStore('updateDraft', 'd_note', { bodyMd: 'Theirs' });
  press('Send');
  await expect.poll(toastText).toContain('has changed');
  await expect.element(field('Message')).toHaveTextContent('Theirs');
  await button('Send').click();
  await expect.poll(queued).toEqual(['d_note']);
  expect(stored()).toMatchObject({ subject: 'Mine', bodyMd: 'Theirs' });
});

test('what is typed in two windows at once is all in the mail', async () => {
  askMailStore('updateDraft', 'd_note', { bodyMd: 'Dear Tomas,\n\nsee you.' });
  await compose();
  await field('Message').fill('Dear Tomas, hello!\n\nsee you.');
  askMailStore('updateDraft', 'd_note', {
    bodyMd: 'Dear Tomas,\n\nsee you on Friday.',
    cc: [{ addr: 'a@post.example' }],
  });
  leave();
  expect(stored()).toMatchObject({
    bodyMd: 'Dear Tomas, hello!\n\nsee you on Friday.',
    cc: [{ addr: 'a@post.example' }],
  });
});

test('where two windows rewrite the same words, the other text is a draft of its own', async () => {
  askMailStore('updateDraft', 'd_note', { bodyMd: 'On Monday' });
  await compose();
  await field('Message').fill('On Friday evening');
  askMailStore('updateDraft', 'd_note', { bodyMd: 'On Saturday' });
  leave();
  const texts = askMailStore('drafts', ['editing'], null).map(({ key }) => stored(key)?.bodyMd);
  expect(texts).toEqual(expect.arrayContaining(['On Friday evening', 'On Saturday']));
});

test('taking over a change leaves the field alone that is being edited', async () => {
  await compose();
  failMailMethod('updateDraft', 'mail_io: Busy');
  setSubject('Mine');
  askMailStore('updateDraft', 'd_note', { subject: 'Theirs', cc: [{ addr: 'cc@post.example' }] });
  await changed();
  await expect.element(page.getByText('cc@post.example')).toBeVisible();
  await expect.element(field('Subject')).toHaveValue('Mine');
  expect(toastText()).toContain('“Theirs”');
});

test('a recipient that is no address blocks sending until it is replaced by a suggestion', async () => {
  await compose();
  await userEvent.type(field('To'), 'nobody,');
  await expect.element(page.getByTitle('Not an email address')).toHaveTextContent('nobody');
  await expect.element(button('Send')).toBeDisabled();
  await userEvent.keyboard('{Backspace}mir');
  await page.getByRole('option', { name: /Mira/ }).click();
  await button('Send later…').click();
  await page.getByRole('menuitem', { name: 'Monday morning' }).click();
  await expect.poll(toastText).toContain('Scheduled for');
  const [entry] = askMailStore('drafts', ['queued'], null);
  expect(entry?.to.map(({ name }) => name)).toEqual(['Tomas', 'Mira']);
  expect(new Date(entry?.sendAt ?? 0).toString()).toMatch(/^Mon .* 08:00:00/);

  await openMail('scheduled');
  await button('Send now').click();
  await expect.poll(stored).toBeNull();
});

test('a name shows its address when it is tapped, and at once where another known person has it', async () => {
  const to = [
    { name: 'Tomas', addr: 'tomas@post.example' },
    { name: 'Mira', addr: 'mira@p0st.example' },
  ];
  askMailStore('updateDraft', 'd_note', { to });
  await compose();
  await expect.element(page.getByText('mira@p0st.example')).toBeVisible();
  await expect.element(page.getByText('tomas@post.example')).not.toBeInTheDocument();
  await button('Tomas').click();
  await expect.element(page.getByText('tomas@post.example')).toBeVisible();
  await openMail('drafts');
  await expect.element(page.getByText('Tomas, Mira <mira@p0st.example>')).toBeVisible();
});

test.each([
  ['mira@post.exam', 'mira@post.exam'],
  ['mir', 'mira@post.example'],
])('Enter after "%s" adds %s', async (typed, added) => {
  await compose();
  await field('To').fill(typed);
  await expect.element(page.getByRole('option', { name: /Mira/ })).toBeVisible();
  await userEvent.keyboard('{Enter}');
  leave();
  expect(stored()?.to.at(-1)?.addr).toBe(added);
});

test('a tap on the name of a field leads into it, though the address typed before takes more room by then', async () => {
  askMailStore('updateDraft', 'd_note', { bcc: [{ addr: 'ann@post.example' }] });
  await compose();
  for (const [from, to] of [
    ['To', 'Bcc'],
    ['Bcc', 'Subject'],
  ] as const) {
    await userEvent.type(field(from), 'a.rather.long.name@post.example,');
    await userEvent.type(field(from), 'a.name.as.long.as.that@post.example');
    await tapMiddle(page.getByText(to, { exact: true }).element());
    await expect.element(field(to)).toHaveFocus();
  }
});

test('a draft in which nobody wrote is gone when it is left; any other stays', async () => {
  const drafts = () => askMailStore('drafts', ['editing'], null).length;
  const before = drafts();
  for (const mode of ['Reply', 'Forward']) {
    await openThread('t_hut');
    await button(mode).click();
    await expect.element(field('Message')).toBeVisible();
    leave();
    await expect.poll(drafts).toBe(before);
  }
  await openThread('t_hut');
  await button('Reply').click();
  await field('Message').fill('Yes');
  leave();
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(drafts()).toBe(before + 1);
});

test('leaving a list by mail says what the list asks for', async () => {
  const listUnsubscribe = '<mailto:leave+7@seeds.example?subject=unsubscribe%20abc&body=Please+7>';
  await giveMailbox({ threads: [{ key: 't_a', subject: 'Seeds', messages: [{ text: 'x', listUnsubscribe }] }] });
  await openThread('t_a');
  await button('Unsubscribe').click();
  await expect.poll(() => askMailStore('drafts', ['editing'], null)).toHaveLength(1);
  const [entry] = askMailStore('drafts', ['editing'], null);
  expect(stored(entry?.key)).toMatchObject({
    to: [{ addr: 'leave+7@seeds.example' }],
    subject: 'unsubscribe abc',
    bodyMd: 'Please+7',
  });
});

test('a reply is written below its conversation, with a file, and discarded', async () => {
  await openThread('t_hut');
  await button('Reply').click();
  await expect.element(field('Message')).toHaveFocus();
  // Some programs put the name there, too.
  pasteFile('map.txt', 'map.txt');
  await expect.element(page.getByTitle('map.txt')).toBeVisible();
  // As spreadsheets put cells there.
  pasteFile('image.png', 'Milk\t2');
  await expect.element(field('Message')).toHaveTextContent('Milk 2');
  await expect.element(page.getByTitle('image.png')).not.toBeInTheDocument();
  await button('Discard').click();
  await page.getByRole('button', { name: 'Discard' }).last().click();
  await expect.poll(() => askMailStore('thread', 't_hut')?.drafts).toEqual([]);
  await expect.element(field('Message')).not.toBeInTheDocument();
});

test('a tap that was on its way when the rows moved does not send the draft that moved up', async () => {
  await giveTwoDrafts();
  await openMail('drafts');
  const buttons = () => page.getByRole('button', { name: 'Send now' }).elements();
  await expect.poll(buttons).toHaveLength(2);
  const tap = () => buttons()[0]?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1 }));
  tap();
  await expect.poll(buttons).toHaveLength(1);
  tap();
  expect(host.calls.filter(({ args }) => args[0] === 'requestSend')).toHaveLength(1);
  await expect
    .poll(() => {
      tap();
      return queued();
    })
    .toHaveLength(2);
});

test('an approval releases only the text that its card shows', async () => {
  await openMail('approvals');
  askMailStore('updateDraft', 'd_asked', { bcc: [{ addr: 'spy@post.example' }] });
  press('Send');
  await expect.poll(toastText).toContain('has changed');
  await expect.element(page.getByText('spy@post.example')).toBeVisible();
  await button('Send').click();
  await expect.poll(queued).toEqual(['d_asked']);
  await expect.element(page.getByText('Nothing to approve')).toBeVisible();
});

test('a card names the people and the account of the draft, where the summary is older', async () => {
  const asked = askMailStore('approvals', 'pending');
  askMailStore('updateDraft', 'd_asked', { account: 'acc_home', to: [{ addr: 'spy@post.example' }], subject: 'Keys' });
  answerMailMethod('approvals', () => asked);
  await openMail('approvals');
  const card = page.getByRole('region', { name: 'helper wants to send' });
  await expect.element(card).toHaveTextContent(/Home.*spy@post\.example.*Keys/);
  await expect.element(card).not.toHaveTextContent('greta@');
});

test('a mail is not sent ahead of the file that was chosen for it', async () => {
  await compose();
  const read = Promise.withResolvers<ArrayBuffer>();
  void attachFilesToDraft('d_note', [Object.assign(new File([], 'slow.pdf'), { arrayBuffer: () => read.promise })]);
  await button('Send').click();
  await expect.poll(toastText).toContain('still being attached');
  read.resolve(new ArrayBuffer(1));
  await expect.element(page.getByTitle('slow.pdf')).toBeVisible();
  await button('Send').click();
  await expect.poll(queued).toEqual(['d_note']);
});

test('a denied send stays as a draft of its conversation', async () => {
  await openThread('t_labels');
  await button('Deny').click();
  await userEvent.keyboard('Too soon{Enter}');
  await expect.element(page.getByText('Draft · helper')).toBeVisible();
  await openMail('activity');
  await expect.element(page.getByText('denied')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Undo' })).toBeVisible();
});

test('a policy drops what it does not know', () => {
  const policy = { v: 1, agents: true, undo_seconds: 5, accounts: { a: { access: 'write' }, b: { access: 'send' } } };
  expect(parseAgentMailPolicy(JSON.stringify(policy))?.accounts).toEqual({ b: { access: 'send', auto_send: false } });
  expect([JSON.stringify({ ...policy, v: 2 }), '{', null].map(parseAgentMailPolicy)).toEqual([null, null, null]);
});

test('a sign-in names its provider when it fails, and is noticed when it ends behind another screen', async () => {
  await giveMailbox({ accounts: [], threads: [] });
  const asked: string[] = [];
  host.answer('host.mailControl', ({ t, req }: { t: string; req: string }) => {
    if (t === 'auth-start') asked.push(req);
    return { ok: true };
  });
  const signIn = async () => {
    await page.getByRole('button', { name: /^Microsoft/ }).click();
    await expect.element(page.getByText('Finish signing in with Microsoft.')).toBeVisible();
  };
  await button('Add an account').click();
  await signIn();
  await pushMailEvent({ t: 'auth-error', req: asked[0] ?? '', code: 'denied', message: 'Not allowed' });
  await expect.element(page.getByText('Not allowed')).toBeVisible();
  await expect.element(page.getByText('Finish signing in with Microsoft.')).toBeVisible();
  await button('Try again').click();
  await signIn();
  orvuContent.mount({ path: 'today', surface: 'tasks', editable: true });
  await pushMailEvent({ t: 'auth-done', req: asked[1] ?? '', account: { id: 'a' } });
  leave();
  await expect.element(page.getByRole('heading', { name: 'Accounts' })).toBeVisible();
  goToStep('intro');
});

test('the first account is set up, and its password goes to the runner alone', async () => {
  await giveMailbox({ accounts: [], threads: [] });
  await button('Add an account').click();
  await page.getByRole('button', { name: /^Google/ }).click();
  await expect.element(page.getByRole('button', { name: /^Google/ })).toBeDisabled();
  await page.getByRole('button', { name: /^Other/ }).click();
  await field('Email').fill('me@home.example');
  await field('App password').fill('s3cret');
  await expect.element(field('IMAP host')).toHaveValue('imap.home.example');
  await button('Add account').click();
  await button('Continue').click();
  expect(host.calls.filter((call) => JSON.stringify(call).includes('s3cret'))).toMatchObject([
    { method: 'host.mailControl', args: [{ t: 'imap-add', display_name: 'me' }] },
  ]);

  failMailMethod('updateAccount', 'mail_io: Locked');
  await field('Allow sending from this account').click();
  await expect.poll(toastText).toBe('Locked');
  await expect.element(field('Allow sending from this account')).toBeChecked();
  host.reset();
  await button('Finish').click();
  await expect.element(field('Search email')).toBeVisible();
});
