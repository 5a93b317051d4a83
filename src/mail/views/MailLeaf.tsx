import { useLayoutEffect } from 'preact/hooks';
import { mailOnboardingNeeded } from '../accounts/onboarding';
import { clearMailSelection } from '../list/mailSelection';
import { splitMailViewAccount } from '../viewKeys';
import { MailStackView, stackedViews } from './MailStackView';
import { MailUnavailable } from './MailUnavailable';
import { MailView } from './MailView';

/** The surface "mail". Its target is a view key; each new one starts with nothing selected. */
export function MailLeaf({ leafId, target }: { readonly leafId: string; readonly target: string }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: leaving a target is what clears
  useLayoutEffect(() => () => clearMailSelection(leafId), [leafId, target]);
  if (mailOnboardingNeeded.value) return <MailUnavailable />;
  const { view, account } = splitMailViewAccount(target);
  const View = stackedViews.includes(view) ? MailStackView : MailView;
  return <View leafId={leafId} view={view} account={account} />;
}
