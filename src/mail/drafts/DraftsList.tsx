import type { MailDraftEntry, MailDraftState } from '../../bridge/records/mail';
import { classNames } from '../../shared/classNames';
import { TextButton } from '../../shared/controls/TextButton';
import { confirm } from '../../shared/dialog/dialogState';
import { withoutDirectionMarks } from '../../shared/text/directionMarks';
import { nameOrFallback } from '../../shared/text/personNames';
import { changeMail } from '../changeMail';
import { formatMailDate, formatMailTime } from '../mailDates';
import { ambiguousAddresses } from '../people';
import { openMailCompose } from '../routes';
import { useMailRead } from '../useMailStore';
import { useMovedRowsGuard } from '../useMovedRowsGuard';
import { MailEmptyState } from '../views/MailEmptyState';
import { confirmDiscardDraft } from './discardDraft';
import { sendMailDraft } from './sendMailDraft';

interface DraftBadge {
  readonly text: string;
  readonly tone: 'accent' | 'warning' | 'danger' | null;
}

const shownLimit = 500;

const viewStates = { drafts: ['editing'], scheduled: ['queued', 'missed', 'failed', 'unknown'] } as const;

const troubleBadges: Partial<Record<MailDraftState, DraftBadge>> = {
  missed: { text: 'Missed', tone: 'warning' },
  failed: { text: 'Failed', tone: 'danger' },
  unknown: { text: 'Check Sent', tone: 'warning' },
};

function draftStatusBadge({ state, sendAt, origin }: MailDraftEntry): DraftBadge | null {
  if (state === 'queued') return { text: sendAt ? `Scheduled ${formatMailTime(sendAt)}` : 'Scheduled', tone: 'accent' };
  return troubleBadges[state] ?? (origin === 'user' ? null : { text: `Draft by ${origin}`, tone: null });
}

function recipientsLabel({ to, cc }: MailDraftEntry, ambiguous: ReadonlySet<string>): string {
  return [...to, ...cc]
    .map(({ name, addr }) => (ambiguous.has(addr) ? `${name} <${addr}>` : nameOrFallback(name, addr)))
    .join(', ');
}

/** A held send goes out at once; any other draft after the undo window. */
async function sendDraftNow({ key, state, error }: MailDraftEntry): Promise<void> {
  if (state === 'unknown') {
    const title = 'This may already have been sent. Check Sent first.';
    if (!(await confirm({ title, body: error ?? '', confirmLabel: 'Send now', destructive: true }))) return;
  }
  if (state !== 'queued') await sendMailDraft(key);
  else if (changeMail((store) => store.cancelSend(key))) await sendMailDraft(key, Date.now());
}

interface DraftRowProps {
  readonly entry: MailDraftEntry;
  /** Addresses that a name alone doesn't tell. */
  readonly ambiguous: ReadonlySet<string>;
}

function DraftRow({ entry, ambiguous }: DraftRowProps) {
  const badge = draftStatusBadge(entry);
  const open = () => openMailCompose(entry.key);
  const showsAddress = [...entry.to, ...entry.cc].some(({ addr }) => ambiguous.has(addr));
  return (
    <li class="orvu-mail-draft">
      <button type="button" class="orvu-mail-draft-main" onClick={open}>
        <span class="orvu-mail-row-line">
          <bdi class={classNames('orvu-mail-row-people', showsAddress && 'mod-whole')}>
            {recipientsLabel(entry, ambiguous)}
          </bdi>
          {badge && (
            <span class={classNames('orvu-badge orvu-mail-row-badge', badge.tone && `mod-${badge.tone}`)}>
              {badge.text}
            </span>
          )}
          <time class="orvu-mail-row-date">{formatMailDate(entry.updatedAt)}</time>
        </span>
        <span class="orvu-mail-row-line">
          <span class="orvu-mail-row-text" dir="auto">
            <span class="orvu-mail-row-subject">{withoutDirectionMarks(entry.subject) || '(no subject)'}</span>
            {entry.error && ` — ${entry.error}`}
          </span>
        </span>
      </button>
      <div class="orvu-mail-actions">
        <TextButton label="Send now" onClick={() => void sendDraftNow(entry)} />
        <TextButton label="Edit" mods="mod-ghost" onClick={open} />
        <TextButton label="Discard" mods="mod-ghost" onClick={() => void confirmDiscardDraft(entry.key)} />
      </div>
    </li>
  );
}

const nobody: ReadonlySet<string> = new Set();

interface DraftsListProps {
  readonly view: keyof typeof viewStates;
  readonly account: string | null;
}

/** The drafts being written, or the sends that the host holds. */
export function DraftsList({ view, account }: DraftsListProps) {
  const entries = useMailRead([], (store) => store.drafts(viewStates[view], account), [view, account]);
  const shown = entries.slice(0, shownLimit);
  const people = shown.flatMap(({ to, cc }) => [...to, ...cc]);
  const ambiguous = useMailRead(nobody, (store) => ambiguousAddresses(store, people), [entries]);
  const guard = useMovedRowsGuard(entries);
  if (entries.length === 0) {
    return (
      <div class="orvu-mail-list">
        <MailEmptyState kind={view === 'drafts' ? 'drafts' : 'other'} />
      </div>
    );
  }
  return (
    <>
      <ul class="orvu-mail-list orvu-mail-drafts" onClickCapture={guard}>
        {shown.map((entry) => (
          <DraftRow key={entry.key} entry={entry} ambiguous={ambiguous} />
        ))}
      </ul>
      {entries.length > shownLimit && <p class="orvu-mail-drafts-more">and {entries.length - shownLimit} more</p>}
    </>
  );
}
