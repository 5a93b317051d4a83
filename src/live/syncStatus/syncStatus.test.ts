/*
 * Checks the sync texts, the attention list, the log and the formatters against small made-up
 * records. stateOf and healthOf build a quiet vault and quiet accounts, and each case overrides
 * just the fields it is about. Times hang on one fixed moment, so thresholds can be tested to the
 * millisecond. The log cases write to shared signals, so they set every signal they depend on
 * before reading the result.
 */
import { expect, test } from 'vitest';
import { dayMs, hourMs } from '../../shared/dates/clockTexts';
import { attentionItems, overdueMail, summaryBadge } from './syncAttention';
import { fixPrompt, type HealthSnapshot, type MailHealth, vaultHealth } from './syncHealth';
import { combinedLog, emailLogLines, syncLogFilter, syncLogSearch, vaultLogExtra, vaultSyncStatus } from './syncLog';
import { type SyncState, syncBadge, syncNotice, type VaultSyncStatus } from './syncStatus';
import { byteSizeText, durationText, formatSyncTime } from './syncTexts';

const now = Date.parse('2026-10-14T12:00:00Z');
/**
 * The newest stands in the middle, so code that takes the first or last conflict without sorting
 * picks the wrong one.
 */
const conflicts = ['1', '3', '2'].map((at) => ({ path: `${at}.md`, sidecar: `${at} copy.md`, at }));
/**
 * Arrival times an hour apart, going back from end, which is itself the newest.
 */
const hourly = (count: number, end: number) => Array.from({ length: count }, (_, hour) => end - hour * hourMs);

function stateOf(change: Partial<VaultSyncStatus>): SyncState {
  const quiet = { last_sync_at: null, last_error: null, runner: null, push_block: null, conflicts: [], blocked: [] };
  const record = {
    ...quiet,
    configured: true,
    phase: 'idle',
    stop_requested: false,
    pending_ops: 0,
    ...change,
  } as const;
  return {
    record,
    access: { access: 'ready', signedIn: true },
    syncActionError: null,
    syncStarting: false,
    syncBusy: false,
  };
}

function healthOf(state: SyncState, ...accounts: Partial<MailHealth>[]): HealthSnapshot {
  const quiet = {
    state: 'idle',
    paused: false,
    lastSync: now,
    error: null,
    archiveState: null,
    archivePending: 0,
    arrivals: [],
  };
  // Ids come from the position, so the second account is "1" and its items start with "mail:1:".
  // Later spreads win, so a case can override any default.
  const mail = accounts.map((account, id) => ({ id: `${id}`, address: 'a@b.example', ...quiet, ...account }));
  return { now, online: true, session: 'signed-in', vault: vaultHealth(state), mail, mailSync: false, backup: true };
}

// Each row holds the change to the record, then the expected badge label, notice label and summary
// title. "unauthorizedly" shows that the credential pattern needs a whole word: it stays a plain
// failure, with no reconnect prompt.
test.each<[Partial<VaultSyncStatus>, string, string | undefined, string]>([
  [{}, 'In sync', undefined, 'In sync · 1 email account up to date'],
  [{ configured: false }, 'Set up sync', undefined, '1 email account up to date'],
  [{ phase: 'working', pending_ops: 3 }, 'Syncing 3', 'Syncing', 'Syncing 3 · 1 email account up to date'],
  [{ stop_requested: true, runner: { stale: true } }, 'Paused', undefined, 'Paused · 1 email account up to date'],
  [
    { last_error: 'UNAUTHORIZED' },
    'Reconnect sync',
    'Reconnect sync',
    'This vault needs its password once on this computer',
  ],
  [{ last_error: 'unauthorizedly' }, 'In sync', 'Sync failed', 'Sync failed'],
  [{ conflicts }, 'In sync', '3 conflicts', '3 conflicts to review'],
])('badge, notice and summary of %j', (change, ...expected) => {
  const state = stateOf(change);
  expect([syncBadge(state)?.label, syncNotice(state)?.label, summaryBadge(healthOf(state, {}), state).title]).toEqual(
    expected,
  );
});

test('what needs attention is listed by tone, without paused accounts', () => {
  // The first account yields two items, one for its silence of two days and one for its import.
  // The paused account has an error too, but must not appear.
  const health = healthOf(
    stateOf({ conflicts }),
    { archiveState: 'importing', arrivals: hourly(10, now - 2 * dayMs) },
    { state: 'error' },
    { state: 'error', paused: true },
    { lastSync: now - 3 * hourMs },
  );
  const items = attentionItems(health);
  expect(items.map(({ id }) => id)).toEqual([
    'mail:1:error',
    'vault:conflicts',
    'mail:0:overdue',
    'mail:3:stale',
    'mail:0:archive',
  ]);
  expect(items[1]?.action?.path).toBe('3 copy.md');
  expect(items[2]?.detail).toContain('about every hour.');
  // Signing out turns the prompt into a sign-in. "email-sync" is listed although mailSync is
  // false, because an account that is importing counts as archived.
  expect(fixPrompt({ ...health, session: 'signed-out' })).toEqual({
    kind: 'sign-in',
    paused: ['vault', 'email-sync', 'backup'],
  });
});

test('mail is overdue only after ten arrivals and a whole day', () => {
  // Nine arrivals are too few to tell what is usual, even after nine days of silence.
  expect(overdueMail(hourly(9, now - 9 * dayMs), now)).toBeNull();
  // Exactly one day isn't overdue yet; the next line adds one millisecond and crosses the limit.
  expect(overdueMail(hourly(10, now - dayMs), now)).toBeNull();
  expect(overdueMail(hourly(10, now - dayMs), now + 1)).toEqual({ usualGap: hourMs, newest: now - dayMs });
});

// The digits are the times of the expected lines, oldest first: 0 and 4 are extra vault lines, 1
// is the conflict and 2 is mail. Under "transfers" the mail line stays out although its message
// starts with "Updated".
test.each([
  ['all', '', '0124'],
  ['email', '', '2'],
  ['problems', '', '1'],
  ['transfers', '', '4'],
  ['all', ' COPY ', '1'],
] as const)('the log under %s, searched for "%s"', (filter, search, times) => {
  vaultSyncStatus.value = stateOf({ conflicts: conflicts.slice(0, 1) }).record;
  vaultLogExtra.value = [
    { at: '4', level: 'info', message: 'Uploading a.md' },
    { at: '0', level: 'info', message: 'Started' },
  ];
  emailLogLines.value = [{ at: '2', level: 'info', message: 'Updated the inbox' }];
  syncLogFilter.value = filter;
  syncLogSearch.value = search;
  expect(combinedLog.value.map(({ at }) => at).join('')).toBe(times);
});

test('durations, sizes and times', () => {
  // Twenty seconds still reads as a minute, halves round up, and days take over from hours at 48.
  expect([20_000, 1.5 * hourMs, 47 * hourMs, 48 * hourMs].map((ms) => durationText(ms))).toEqual([
    '1 minute',
    '2 hours',
    '47 hours',
    '2 days',
  ]);
  expect([1023, 1536, 1_572_864].map(byteSizeText)).toEqual(['1023 B', '2 KB', '1.50 MB']);
  expect([null, 'soon'].map(formatSyncTime)).toEqual(['—', 'soon']);
});
