import { useMemo, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { Icon } from '../../shared/icons/Icon';
import { withoutDirectionMarks } from '../../shared/text/directionMarks';
import { today } from '../../state/today';
import { formatMailDate } from '../mailDates';
import { type OwnAddresses, participantsLabel } from '../people';
import { MailIconButton } from '../views/MailIconButton';
import type { MailListRow } from './mailRows';

export interface RowHandlers {
  readonly onOpen: (row: MailListRow) => void;
  readonly onCheck: (row: MailListRow) => void;
  readonly onArchive: (row: MailListRow) => void;
  readonly onTrash: (row: MailListRow) => void;
  readonly onToggleRead: (row: MailListRow) => void;
  readonly onSnooze: (row: MailListRow, anchor: HTMLElement) => void;
}

interface ThreadRowProps extends RowHandlers {
  readonly row: MailListRow;
  /** Its conversation is in the reader. */
  readonly active: boolean;
  /** It is the list's one tab stop. */
  readonly cursor: boolean;
  readonly checked: boolean;
  readonly leaving: boolean;
  /** A row above it is leaving. */
  readonly closingUp: boolean;
  /** Of its account, where several are shown together. */
  readonly hue: number | null;
  readonly me: OwnAddresses;
}

function mailRowBadge({ needsApproval, draft }: MailListRow) {
  if (needsApproval) return <span class="orvu-badge mod-accent orvu-mail-row-badge">Needs approval</span>;
  if (draft === null) return null;
  return <span class="orvu-badge orvu-mail-row-badge">{draft === 'user' ? 'Draft' : `Draft by ${draft}`}</span>;
}

function rowLines(row: MailListRow, me: OwnAddresses) {
  return (
    <>
      <div class="orvu-mail-row-line">
        {row.unread && <span role="img" aria-label="Unread" />}
        <bdi class="orvu-mail-row-people">{participantsLabel(row, me)}</bdi>
        {row.count > 1 && <span class="orvu-mail-row-count">({row.count})</span>}
        {mailRowBadge(row)}
        <time class="orvu-mail-row-date">{formatMailDate(row.date)}</time>
      </div>
      <div class="orvu-mail-row-line">
        <span class="orvu-mail-row-text" dir="auto">
          <span class="orvu-mail-row-subject">{withoutDirectionMarks(row.subject)}</span>
          {row.snippet && ` — ${row.snippet}`}
        </span>
        {row.hasAttachments && (
          <span role="img" aria-label="Has attachments">
            <Icon name="paperclip" size={14} />
          </span>
        )}
        {row.starred && (
          <span class="orvu-mail-row-star" role="img" aria-label="Starred">
            <Icon name="star" size={14} />
          </span>
        )}
      </div>
    </>
  );
}

function RowActions({ row, onArchive, onTrash, onToggleRead, onSnooze }: ThreadRowProps) {
  return (
    <div class="orvu-mail-row-actions">
      <MailIconButton label="Archive" icon="archive" onClick={() => onArchive(row)} />
      <MailIconButton label="Move to Trash" icon="trash-2" onClick={() => onTrash(row)} />
      <MailIconButton
        label={row.unread ? 'Mark as read' : 'Mark as unread'}
        icon={row.unread ? 'mail-open' : 'mail'}
        onClick={() => onToggleRead(row)}
      />
      <MailIconButton label="Snooze…" icon="clock" onClick={(button) => onSnooze(row, button)} />
    </div>
  );
}

/** One conversation of a list. Its buttons exist only under a mouse, which keeps scrolling cheap. */
export function ThreadRow(props: ThreadRowProps) {
  const { row, active, cursor, checked, leaving, closingUp, hue, me, onOpen, onCheck } = props;
  const [isHovered, setHovered] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: dates are written by the day
  const lines = useMemo(() => rowLines(row, me), [row, me, today.value]);
  return (
    <div
      role="option"
      data-key={row.key}
      class={classNames(
        'orvu-mail-row',
        row.unread && 'is-unread',
        active && 'is-selected',
        checked && 'is-checked',
        leaving ? 'is-leaving' : closingUp && 'is-closing-up',
      )}
      aria-selected={active || checked}
      tabIndex={cursor ? 0 : -1}
      onClick={(event) => (event.metaKey || event.ctrlKey ? onCheck(row) : onOpen(row))}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || event.target !== event.currentTarget) return;
        event.preventDefault();
        onOpen(row);
      }}
      onPointerEnter={(event) => setHovered(event.pointerType !== 'touch')}
      onPointerLeave={() => setHovered(false)}
    >
      {hue !== null && <span class="orvu-mail-row-stripe" data-orvu-accent="" style={{ '--orvu-accent-h': hue }} />}
      {lines}
      {isHovered && <RowActions {...props} />}
    </div>
  );
}
