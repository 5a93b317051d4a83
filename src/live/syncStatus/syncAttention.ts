/*
 * Turns a health snapshot into a list of things to act on and a single badge that sums them up.
 * Two generators yield the items of the vault and of each mail account that isn't paused; these
 * are then grouped by tone, so that the first is the gravest. The badge weighs that first item
 * against what fixPrompt asks for, and falls back to a calm summary. No state is kept here, and
 * the current time comes in with the input.
 */
import { dayMs, formatTimeAgo, hourMs } from '../../shared/dates/clockTexts';
import { pluralize } from '../../shared/text/countTexts';
import { fixPrompt, type HealthSnapshot, type MailHealth, vaultFixKind } from './syncHealth';
import { type SyncState, syncBadge } from './syncStatus';
import { durationText, emailAccountsText } from './syncTexts';

/**
 * Both the source of the tone type and the sort order of attentionItems, so moving an entry
 * changes which item leads the list and the badge.
 */
const attentionToneOrder = ['danger', 'warning', 'info'] as const;

export interface AttentionItem {
  readonly id: string;
  readonly tone: (typeof attentionToneOrder)[number];
  readonly area: 'vault' | 'email';
  readonly title: string;
  readonly detail: string;
  readonly action: { readonly kind: string; readonly path?: string; readonly account?: string } | null;
}

export interface SummaryBadge {
  readonly icon: string;
  readonly tone: 'danger' | 'warning' | 'busy' | 'calm' | 'muted';
  readonly title: string;
}

/** Whether mail has stayed away for unusually long; null also where too little came to know what is usual. */
export function overdueMail(
  arrivals: readonly number[],
  now: number,
): { readonly usualGap: number; readonly newest: number } | null {
  const sorted = [...arrivals].sort((a, b) => b - a);
  const [newest = 0] = sorted;
  // The 30 days count back from the newest arrival, not from now, so a long silence doesn't empty
  // the sample it is judged by.
  const recent = sorted.filter((time) => newest - time <= 30 * dayMs);
  if (recent.length < 10) return null;
  // The slice drops the newest time, so index points at the next later arrival and each gap comes
  // out as zero or more.
  const gaps = recent
    .slice(1)
    .map((time, index) => (recent[index] ?? time) - time)
    .sort((a, b) => a - b);
  // The median, so a few long pauses hardly shift it. With 9 gaps both indexes are 4; with 10 they
  // are 4 and 5, and the two gaps are averaged.
  const usualGap = ((gaps[(gaps.length - 1) >> 1] ?? 0) + (gaps[gaps.length >> 1] ?? 0)) / 2;
  // A usual gap of 1 hour still needs a full day of silence, while one of 12 hours needs more than
  // 36 hours.
  return now - newest > Math.max(dayMs, 3 * usualGap) ? { usualGap, newest } : null;
}

/**
 * The prefix keeps ids apart between the vault and the accounts, as in "vault:conflicts" and
 * "mail:1:error".
 */
const itemsOf =
  (area: AttentionItem['area'], prefix: string) =>
  (
    name: string,
    tone: AttentionItem['tone'],
    title: string,
    action: AttentionItem['action'],
    detail = '',
  ): AttentionItem => ({
    id: `${prefix}:${name}`,
    tone,
    area,
    title,
    detail,
    action,
  });

function* vaultItems(health: HealthSnapshot): Generator<AttentionItem> {
  if (!health.vault?.configured) return;
  const { fix, lastError, lastSync, conflicts, blocked, runnerStale, phase } = health.vault;
  const item = itemsOf('vault', 'vault');
  const [syncNow, settings] = [{ kind: 'sync-now' }, { kind: 'sync-settings' }];
  // A vault that waits for sign-in or its password is covered by fixPrompt, so its fix, error and
  // staleness are left out here. Conflicts and blocked files are still listed.
  const isPrompted = vaultFixKind(health) !== null;
  if (!isPrompted && fix) yield item('fix', 'danger', fix.label, settings, fix.title);
  else if (!isPrompted && lastError) yield item('error', 'danger', 'Sync failed', syncNow, lastError);
  // The conflicts are sidecar paths with the newest first, so the action opens the newest copy.
  const [path] = conflicts;
  if (path !== undefined)
    yield item('conflicts', 'warning', `${pluralize(conflicts.length, 'conflict')} to review`, {
      kind: 'open-conflict',
      path,
    });
  if (blocked > 0)
    yield item('blocked', 'warning', `${pluralize(blocked, 'file is', 'files are')} too large to sync`, settings);
  if (isPrompted) return;
  if (runnerStale) yield item('stale-runner', 'warning', 'Sync stopped responding', syncNow);
  // Being offline or in the middle of work explains an old sync, and a vault that never synced has
  // no time to tell.
  if (health.online && phase !== 'working' && lastSync !== null && health.now - lastSync > dayMs) {
    yield item('stale', 'warning', `This vault hasn't synced since ${formatTimeAgo(lastSync, health.now)}`, syncNow);
  }
}

function* mailItems(mail: MailHealth, { now, online }: HealthSnapshot): Generator<AttentionItem> {
  const { id: account, address, state, lastSync } = mail;
  const item = itemsOf('email', `mail:${account}`);
  const settings = { kind: 'mail-settings' };
  const overdue = (state === 'idle' || state === 'syncing') && overdueMail(mail.arrivals, now);
  // At most one item comes from this chain. Staleness is checked before overdue mail, because
  // without a recent sync the silence may only mean that nothing was fetched.
  if (state === 'reconnect') {
    yield item('reconnect', 'danger', `${address} needs you to sign in again`, { kind: 'mail-reconnect', account });
  } else if (state === 'error') {
    yield item('error', 'danger', `${address} can't sync`, settings, mail.error ?? '');
  } else if (online && state !== 'syncing' && lastSync !== null && now - lastSync > 2 * hourMs) {
    yield item('stale', 'warning', `${address} hasn't synced since ${formatTimeAgo(lastSync, now)}`, {
      kind: 'mail-sync-now',
      account,
    });
  } else if (overdue) {
    const detail = `This account usually gets mail about every ${durationText(overdue.usualGap, true)}. Check it with your provider, or open its settings.`;
    yield item(
      'overdue',
      'warning',
      `No new mail in ${address} for ${durationText(now - overdue.newest)}`,
      settings,
      detail,
    );
  }
  // Stands apart from the chain above, so one account can have both a sync item and an archive
  // item.
  if (mail.archiveState === 'auth') {
    yield item('archive', 'danger', 'Email sync needs you to sign in to orvu again', { kind: 'account-settings' });
  } else if (mail.archiveState === 'importing') {
    yield item(
      'archive',
      'info',
      `Importing ${address} from your orvu account`,
      null,
      `${mail.archivePending.toLocaleString()} to go`,
    );
  }
}

/** All that the user should look at, the gravest first. */
export function attentionItems(health: HealthSnapshot): AttentionItem[] {
  const items = [
    ...vaultItems(health),
    ...health.mail.flatMap((mail) => (mail.paused ? [] : [...mailItems(mail, health)])),
  ];
  // Filtering once per tone keeps the order within a tone: the vault's items first, then the
  // accounts in their given order.
  return attentionToneOrder.flatMap((tone) => items.filter((item) => item.tone === tone));
}

function calmSummary({ vault, mail, online }: HealthSnapshot, state: SyncState): SummaryBadge {
  const phase = vault?.configured ? vault.phase : null;
  const syncing = mail.filter((account) => account.state === 'syncing').length;
  const mailPhrase =
    syncing > 0 ? `${emailAccountsText(syncing)} syncing` : `${emailAccountsText(mail.length)} up to date`;
  // Drops the vault's part when none is configured and the mail part when there are no accounts.
  // With neither, the title is empty and the fallbacks below apply.
  const title = [phase && syncBadge(state)?.label, mail.length > 0 && mailPhrase].filter(Boolean).join(' · ');
  if (state.syncBusy || phase === 'working' || syncing > 0)
    return { icon: 'refresh-cw', tone: 'busy', title: title || 'Syncing' };
  if (phase === 'offline' || !online) return { icon: 'cloud-off', tone: 'muted', title: title || 'Offline' };
  return title
    ? { icon: 'cloud-check', tone: 'calm', title }
    : { icon: 'cloud', tone: 'muted', title: "Sync isn't set up" };
}

/** Vault and mail in one glyph and one line. */
export function summaryBadge(health: HealthSnapshot, state: SyncState): SummaryBadge {
  const prompt = fixPrompt(health)?.kind;
  const [first] = attentionItems(health);
  // The order decides. Signing in and reconnecting outrank even a danger item, while the offer to
  // set up yields to danger but hides warnings. Items of tone info never reach the badge.
  if (prompt === 'sign-in') return { icon: 'log-in', tone: 'warning', title: "Signed out — this vault isn't syncing" };
  if (prompt === 'reconnect')
    return { icon: 'key-round', tone: 'warning', title: 'This vault needs its password once on this computer' };
  if (first?.tone === 'danger') return { icon: 'triangle-alert', tone: 'danger', title: first.title };
  if (prompt === 'set-up') return { icon: 'cloud', tone: 'muted', title: 'Not signed in' };
  if (first?.tone === 'warning') return { icon: 'circle-alert', tone: 'warning', title: first.title };
  return calmSummary(health, state);
}
