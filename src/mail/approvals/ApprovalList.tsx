/*
 * Lists the pending approvals, for one account or for all, and brings a requested card into view.
 * The request arrives through the shared signal `focusApprovalId`, which is cleared once its card
 * has been focused.
 */
import { useEffect, useRef } from 'preact/hooks';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { focusApprovalId } from '../routes';
import { useMailRead } from '../useMailStore';
import { useMovedRowsGuard } from '../useMovedRowsGuard';
import { ApprovalCard } from './ApprovalCard';

/** The sends that wait for the user, the newest first. */
export function ApprovalList({ account }: { readonly account: string | null }) {
  const list = useRef<HTMLDivElement>(null);
  // `filter` makes a new array, so the sort, which works in place, leaves the one from the store
  // alone.
  const approvals = useMailRead([], (store) => store.approvals('pending'), [])
    .filter((approval) => account === null || approval.account === account)
    .sort((a, b) => b.requestedAt - a.requestedAt);
  const guard = useMovedRowsGuard(approvals);
  const wanted = focusApprovalId.value;
  // Runs after each render, without a dependency list, because the wanted card may appear only in
  // a later one. Until then the id is kept.
  useEffect(() => {
    const card = wanted && list.current?.querySelector<HTMLElement>(`[data-approval="${CSS.escape(wanted)}"]`);
    if (!card) return;
    card.scrollIntoView({ block: 'nearest' });
    card.focus({ preventScroll: true });
    // Without this, each later render would pull the focus back to the card.
    focusApprovalId.value = null;
  });
  if (approvals.length === 0) {
    const body = 'When an agent asks to send an email, it waits here.';
    return <NoticeBlock icon="shield-check" title="Nothing to approve" body={body} />;
  }
  return (
    <div ref={list} class="orvu-mail-apr-list" onClickCapture={guard}>
      {approvals.map((approval) => (
        <ApprovalCard key={approval.key} approval={approval} />
      ))}
    </div>
  );
}
