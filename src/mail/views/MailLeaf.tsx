import { useCallback, useLayoutEffect, useRef } from 'preact/hooks';
import { leaves, setLeafTarget } from '../../state/leaves';
import { mailOnboardingNeeded } from '../accounts/onboarding';
import { clearMailSelection } from '../list/mailSelection';
import { withMailStore } from '../mailErrors';
import { mailRevision } from '../mailState';
import { isTypedSearch, splitMailViewAccount } from '../viewKeys';
import { MailStackView, stackedViews } from './MailStackView';
import { MailUnavailable } from './MailUnavailable';
import { MailView } from './MailView';

/** An open store that can't be read isn't taken for one without accounts. */
function canReadMail(): boolean {
  void mailRevision.value;
  return withMailStore(true, (store) => store.accounts().length > 0, false);
}

/** Returns from a search to the view in which it began; undefined where there is none. */
function useLeaveSearch(leafId: string, target: string, isSearch: boolean): (() => void) | undefined {
  // A list that is returned to may open with the search that was made in it.
  const from = useRef(leaves.peek().get(leafId)?.history[0]);
  if (!isSearch) from.current = target;
  const leave = useCallback(() => {
    if (from.current !== undefined) setLeafTarget(leafId, from.current);
  }, [leafId]);
  return isSearch && from.current !== target ? leave : undefined;
}

/** The surface "mail". Once it is open it stays, whether the store answers or not: somebody reads or writes in it. Its target is a view key; each new one starts with nothing selected. */
export function MailLeaf({ leafId, target }: { readonly leafId: string; readonly target: string }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: leaving a target is what clears
  useLayoutEffect(() => () => clearMailSelection(leafId), [leafId, target]);
  const { view, account } = splitMailViewAccount(target);
  const onLeaveSearch = useLeaveSearch(leafId, target, isTypedSearch(view, account));
  const isOpen = useRef(false);
  isOpen.current ||= canReadMail();
  if (mailOnboardingNeeded.value || !isOpen.current) return <MailUnavailable />;
  if (stackedViews.includes(view)) return <MailStackView leafId={leafId} view={view} account={account} />;
  return <MailView leafId={leafId} view={view} account={account} onLeaveSearch={onLeaveSearch} />;
}
