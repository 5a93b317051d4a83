import { useLayoutEffect, useRef } from 'preact/hooks';
import { mailOnboardingNeeded } from '../accounts/onboarding';
import { clearMailSelection } from '../list/mailSelection';
import { withMailStore } from '../mailErrors';
import { mailRevision } from '../mailState';
import { splitMailViewAccount } from '../viewKeys';
import { MailStackView, stackedViews } from './MailStackView';
import { MailUnavailable } from './MailUnavailable';
import { MailView } from './MailView';

/** An open store that can't be read isn't taken for one without accounts. */
function canReadMail(): boolean {
  void mailRevision.value;
  return withMailStore(true, (store) => store.accounts().length > 0, false);
}

/** The surface "mail". Once it is open it stays, whether the store answers or not: somebody reads or writes in it. Its target is a view key; each new one starts with nothing selected. */
export function MailLeaf({ leafId, target }: { readonly leafId: string; readonly target: string }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: leaving a target is what clears
  useLayoutEffect(() => () => clearMailSelection(leafId), [leafId, target]);
  const isOpen = useRef(false);
  isOpen.current ||= canReadMail();
  if (mailOnboardingNeeded.value || !isOpen.current) return <MailUnavailable />;
  const { view, account } = splitMailViewAccount(target);
  const View = stackedViews.includes(view) ? MailStackView : MailView;
  return <View leafId={leafId} view={view} account={account} />;
}
