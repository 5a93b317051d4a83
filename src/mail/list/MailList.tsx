import type { RefObject } from 'preact';
import { useEffect, useLayoutEffect, useRef } from 'preact/hooks';
import { TextButton } from '../../shared/controls/TextButton';
import { takeLostFocus } from '../../shared/focus';
import { useRowWindow } from '../../shared/windowedList/useRowWindow';
import { GridPadRow } from '../../shared/windowedList/WindowPad';
import { onMailKeyDown, useMailKeys } from '../mailKeys';
import { bumpMail, mailAccountById, mailAccounts } from '../mailState';
import { applyMailOp } from '../operations/applyMailOp';
import { leavingMailRows } from '../operations/leavingRows';
import { pickAndSnooze } from '../operations/SnoozePicker';
import { ownAddresses } from '../people';
import { searchQueryOf } from '../viewKeys';
import { MailEmptyState } from '../views/MailEmptyState';
import type { MailViewProps } from '../views/MailHeader';
import { cursorIndex, openRow, removeAndAdvance, rowElement, rowHeight, type ShownList } from './listCursor';
import { mailListKeys } from './mailListKeys';
import type { MailListRow } from './mailRows';
import {
  keepMailBulk,
  mailBulkSelection,
  mailCursor,
  mailOpenThread,
  setMailCursor,
  toggleMailBulk,
} from './mailSelection';
import { type RowHandlers, ThreadRow } from './ThreadRow';
import { useMailList } from './useMailList';

interface MailListProps extends MailViewProps {
  /** The reader stands beside the list. */
  readonly split: boolean;
  /** The view is a filter chip over another. */
  readonly chip: boolean;
}

const loadMoreWithinRows = 10;

function EmptyList({ view, account, chip }: MailListProps) {
  const query = searchQueryOf(view);
  if (view === 'inbox') return <MailEmptyState kind="inbox" accountLabel={mailAccountById(account)?.label ?? null} />;
  return query === null || chip ? <MailEmptyState kind="other" /> : <MailEmptyState kind="search" query={query} />;
}

/**
 * Mail that arrives above the cursor's row doesn't move it on the screen, but for a list at its top: there it shows. A row
 * that goes hands the cursor to the next.
 */
function useStillCursor(list: RefObject<HTMLElement | null>, leafId: string, rows: readonly MailListRow[]): void {
  const key = mailCursor(leafId);
  const last = useRef({ key, index: -1 });
  useLayoutEffect(() => {
    const before = last.current;
    const index = cursorIndex({ leafId, rows });
    last.current = { key, index };
    const next = index < 0 && key === before.key ? rows[Math.min(before.index, rows.length - 1)] : undefined;
    if (next) {
      setMailCursor(leafId, next.key);
      requestAnimationFrame(() => list.current && takeLostFocus(rowElement(list.current, next.key)));
    }
    if (!list.current?.scrollTop || key !== before.key || index < 0 || before.index < 0 || index === before.index)
      return;
    list.current.scrollTop += (index - before.index) * rowHeight(list.current);
  }, [list, leafId, rows, key]);
}

/** The conversations of one view. Draws those in sight, and loads the next page shortly before the end. */
export function MailList(props: MailListProps) {
  const { leafId, view, account, split } = props;
  const { rows, loading, more, error, loadMore } = useMailList(view, account);
  const list = useRef<HTMLDivElement>(null);
  const { root, slices } = useRowWindow([rows.length], false);
  const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[0] ?? {};

  // Not after a failure: the same page would be asked for again and again.
  const wantsMore = more && !loading && error === null && first + count >= rows.length - loadMoreWithinRows;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a page that has come may still leave the end in sight
  useEffect(() => {
    if (wantsMore) loadMore();
  }, [wantsMore, rows]);
  useStillCursor(list, leafId, rows);
  useLayoutEffect(() => {
    if (!loading) keepMailBulk(leafId, new Set(rows.map(({ key }) => key)));
  }, [leafId, rows, loading]);

  const withList = <T,>(act: (shown: ShownList) => T) =>
    list.current && act({ leafId, account, split, rows, element: list.current });
  useMailKeys(
    leafId,
    () => list.current?.closest('.orvu-mail-view'),
    (action) => withList(mailListKeys[action]) ?? false,
  );
  const handlers: RowHandlers = {
    onOpen: (row) => openRow(leafId, row),
    onCheck: (row) => toggleMailBulk(leafId, row.key),
    onArchive: (row) => withList((shown) => removeAndAdvance(shown, 'archive', [row])),
    onTrash: (row) => withList((shown) => removeAndAdvance(shown, 'trash', [row])),
    onToggleRead: (row) => applyMailOp(row.unread ? 'read' : 'unread', [row.key]),
    onSnooze: (row, anchor) => pickAndSnooze(anchor, [row.key]),
  };

  const cursor = mailCursor(leafId);
  const drawn = rows.slice(first, first + count);
  const firstLeaving = drawn.findIndex(({ key }) => leavingMailRows.value.has(key));
  const showsHues = account === null && mailAccounts.value.length > 1;
  return (
    <div
      ref={list}
      class="orvu-mail-list"
      role="listbox"
      aria-label="Conversations"
      aria-multiselectable
      tabIndex={-1}
      onFocusCapture={({ target }) => {
        const key = target instanceof Element && target.closest<HTMLElement>('.orvu-mail-row')?.dataset.key;
        if (key && mailCursor(leafId) === null) setMailCursor(leafId, key);
      }}
      onKeyDown={onMailKeyDown}
    >
      {error !== null && (
        <p class="orvu-mail-list-error" role="alert">
          <span>{error}</span>
          <TextButton label="Retry" onClick={bumpMail} />
        </p>
      )}
      {rows.length === 0 && !loading && error === null && <EmptyList {...props} />}
      <div ref={root}>
        <div class="orvu-mail-rows" data-orvu-win="0">
          <GridPadRow height={padTop} />
          {drawn.map((row, index) => (
            <ThreadRow
              key={row.key}
              row={row}
              active={row.key === cursor && row.thread === mailOpenThread(leafId)}
              cursor={row.key === (cursor ?? rows[0]?.key)}
              checked={mailBulkSelection(leafId).has(row.key)}
              leaving={leavingMailRows.value.has(row.key)}
              closingUp={firstLeaving >= 0 && index > firstLeaving}
              hue={showsHues ? (mailAccountById(row.account)?.hue ?? null) : null}
              me={ownAddresses.value}
              {...handlers}
            />
          ))}
          <GridPadRow height={padBottom} />
        </div>
      </div>
    </div>
  );
}
