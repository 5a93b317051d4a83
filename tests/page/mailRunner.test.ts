/*
 * Takes one page through the life of its mail runner under a fake clock, in one long test whose
 * steps build on each other. The host's answers read the variables runner and version at the time
 * of the call, so setting them changes what the page finds next. The test moves time on with pass,
 * which also lets promises settle between timers.
 */
import '../support/fakeTimers';
import { beforeAll, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { host } from '../support/pageHost';
import { mailRevision } from '../../src/mail/mailState';
import { orvuContent } from '../../src/shell/orvuContent';
import { startPage } from '../support/testPage';

let runner = 'error';
let version = 1;
const asked = (name: string) => host.calls.filter(({ method }) => method === name).map(({ args }) => args[0]);
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const ready = () => orvuContent.mailEvent({ t: 'ready', kind: 'app' });
const show = (surface: string) => orvuContent.mount({ path: 'inbox', surface, editable: true });

beforeAll(() => {
  const answers: Readonly<Record<string, () => unknown>> = {
    accounts: () => [{ id: 'acc_a', address: 'a@b.example' }],
    dataVersion: () => version,
    meta: () => '1',
    threads: () => ({ rows: [] }),
  };
  host.fail('host.mailStoreOpen', 'mail_store_too_new: 2');
  host.answer('host.mailStoreOpen', () => true);
  host.answer('host.mail', (method: string) => answers[method]?.());
  host.answer('host.mailRunnerStart', () => ({ state: runner }));
  host.answer('host.mailControl', () => ({ ok: true }));
  startPage();
});

test('the life of a runner: a store too new, back-off, a lock, and focus', async () => {
  show('mail');
  await expect.element(page.getByText('last opened by a newer version')).toBeInTheDocument();
  await pass(60);
  expect(asked('host.mailRunnerStart')).toHaveLength(0);

  ready();
  await expect.element(page.getByText('Inbox zero')).toBeInTheDocument();
  show('folder');
  ready();
  // The first ready reports the focus as true, leaving mail for the folder reports false, and the
  // second ready repeats the present state.
  expect(asked('host.mailControl')).toEqual([true, false, false].map((on) => ({ t: 'focus', on })));

  // Asked again 30 s after the exit, then 60 s and 120 s after each failure, each time at the next tick.
  orvuContent.mailExit({ code: 1 });
  const starts: number[] = [];
  // The sums are 29, 45, 89, 120, 209 and 255 s. The first of each pair lies a second before the
  // earliest possible start, at 30, 90 or 210 s; the second allows each start to come 15 s late.
  for (const seconds of [29, 16, 44, 31, 89, 46]) {
    await pass(seconds);
    starts.push(asked('host.mailRunnerStart').length);
  }
  expect(starts).toEqual([0, 1, 1, 2, 2, 3]);

  runner = 'busy';
  show('mail');
  await pass(300);
  const revision = mailRevision.value;
  await pass(4);
  version += 1;
  await pass(2);
  expect(mailRevision.value).toBe(revision + 1);
});
