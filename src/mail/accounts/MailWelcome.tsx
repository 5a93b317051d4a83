/*
 * Draws the mail setup wizard from a table that holds a page for each step. MailWelcome reads the
 * step from shownOnboardingStep, looks up its page and calls the page's body and footer with the
 * error to show. Buttons change the step through goToStep, which sets a signal and so brings about
 * the next draw; the provider sign-in moves it from outside in the same way. On a phone the wizard
 * ends with the download step, while a computer goes on to the agents step.
 */
import type { ComponentChildren } from 'preact';
import { requestUpdateCheck } from '../../bridge/desktop/desktopOnly';
import { mailStoreError } from '../../bridge/mailStore';
import { openExternal } from '../../bridge/services/files';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { OnboardingFeature } from '../../shared/blocks/OnboardingFeature';
import { classNames } from '../../shared/classNames';
import { isPhone } from '../../shared/isPhone';
import { liftToasts, toast, toastIfFails } from '../../shared/toast/toast';
import { mailStoreTooNewCode, mailStoreTooNewMessage, parseMailError } from '../mailErrors';
import { mailAccounts, mailAuthUrl } from '../mailState';
import { AccountStatusRow } from './AccountStatusRow';
import { DownloadSettings } from './DownloadSettings';
import { ErrorLine, Spinner, StepButton } from './formParts';
import { ImapForm } from './ImapForm';
import { MailAgentsStep } from './MailAgentsStep';
import {
  finishOnboarding,
  goToStep,
  mailOnboarded,
  mailOnboardingError,
  type OnboardingStep,
  shownOnboardingStep,
} from './onboarding';
import { ProviderStep } from './ProviderStep';
import { cancelProviderSignIn, signInProviderName, startProviderSignIn, unconfiguredProviders } from './providerSignIn';
import { RestoreOffers } from './RestoreOffers';

/**
 * The parts are functions, called on each draw, so that they read the signals as they are at that
 * moment. Plain elements in the table would be made once, when the module loads.
 */
interface StepPage {
  readonly title: string;
  /** The step whose dot it shares. */
  readonly dot?: OnboardingStep;
  readonly body: (error: string | null) => ComponentChildren;
  readonly footer?: (error: string | null) => ComponentChildren;
}

/**
 * Gives back a click handler: to('imap') does nothing until it is called.
 */
const to = (step: OnboardingStep) => () => goToStep(step);

/**
 * Backed-up accounts come first, as restoring one is the shorter way in. The feature about agents
 * is left out on a phone, which has no agents step.
 */
function Intro() {
  return (
    <>
      <RestoreOffers />
      <OnboardingFeature
        icon="inbox"
        title="Every account in one inbox"
        body="Gmail, Outlook, Microsoft 365, iCloud and any IMAP provider."
      />
      <OnboardingFeature
        icon="square-pen"
        title="Write in Markdown"
        body="The editor you write notes in, sent as clean HTML."
      />
      {!isPhone() && (
        <OnboardingFeature
          icon="shield-check"
          title="Agents that ask first"
          body="Let omp or Claude read, file and draft. Nothing is sent without your yes unless you allow it."
        />
      )}
    </>
  );
}

/**
 * The address of the sign-in page is cleared when a sign-in starts, so the second button stays
 * disabled until a new one is known.
 */
function SignInButtons() {
  const url = mailAuthUrl.value;
  return (
    <>
      <StepButton label="Cancel" onClick={cancelProviderSignIn} />
      {!isPhone() && (
        <StepButton label="Open the page again" disabled={!url} onClick={() => url && openExternal(url)} />
      )}
    </>
  );
}

const pages: Readonly<Record<OnboardingStep, StepPage>> = {
  intro: {
    title: 'Email, in your vault',
    body: () => <Intro />,
    footer: () => <StepButton label="Add an account" primary onClick={to('provider')} />,
  },
  provider: {
    title: 'Add an account',
    body: () => (
      <ProviderStep unconfigured={unconfiguredProviders.value} onAuth={startProviderSignIn} onImap={to('imap')} />
    ),
    // Back leads to the account list, which has nothing to show before the first account is added.
    footer: () => mailAccounts.value.length > 0 && <StepButton label="Back" onClick={to('accounts')} />,
  },
  imap: {
    title: 'Other (IMAP)',
    dot: 'provider',
    body: () => <ImapForm onDone={to('accounts')} onCancel={to('provider')} />,
  },
  connecting: {
    title: 'Add an account',
    dot: 'provider',
    // An error ends the waiting, so the spinner goes. MailWelcome draws the message itself below
    // the body.
    body: (error) => (
      <p class="orvu-mail-ob-account">
        {!error && <Spinner />}
        {isPhone() ? `Finish signing in with ${signInProviderName()}.` : 'Finish signing in in your browser.'}
      </p>
    ),
    // After an error there is no running sign-in left to cancel, so the way back to the provider
    // choice takes the place of the two buttons.
    footer: (error) => (error ? <StepButton label="Try again" primary onClick={to('provider')} /> : <SignInButtons />),
  },
  accounts: {
    title: 'Accounts',
    body: () => mailAccounts.value.map((account) => <AccountStatusRow key={account.id} account={account} />),
    // Continue needs at least one account, since the steps after this one are lists of settings
    // per account.
    footer: () => (
      <>
        <StepButton label="Add another account" onClick={to('provider')} />
        <StepButton label="Continue" primary disabled={mailAccounts.value.length === 0} onClick={to('download')} />
      </>
    ),
  },
  download: {
    title: 'Download',
    body: () => <DownloadSettings />,
    // The phone finishes here because the agents step is for a computer.
    footer: () =>
      isPhone() ? (
        <StepButton label="Finish" primary onClick={finishOnboarding} />
      ) : (
        <StepButton label="Continue" primary onClick={to('agents')} />
      ),
  },
  agents: {
    title: 'Agents',
    // MailAgentsStep has a footer of its own, as its buttons need the choices held in its state. A
    // footer in this table couldn't reach them.
    body: () => <MailAgentsStep wasOnboarded={mailOnboarded.value} onDone={finishOnboarding} />,
  },
};

/**
 * The steps "imap" and "connecting" have no dot; their pages name "provider" instead, which is
 * what arrives here. With "accounts" the index is 2, so the dots for "intro" and "provider" are
 * done and the third is active.
 */
function Dots({ current }: { readonly current: OnboardingStep }) {
  const steps = ['intro', 'provider', 'accounts', 'download', ...(isPhone() ? [] : ['agents'])];
  const at = steps.indexOf(current);
  return (
    <div class="orvu-mail-ob-dots" aria-hidden="true">
      {steps.map((step, index) => (
        <span key={step} class={classNames(index === at && 'is-active', index < at && 'is-done')} />
      ))}
    </div>
  );
}

function checkForUpdates(): void {
  if (isPhone()) toast('This phone updates orvu through its app store.');
  else toastIfFails(requestUpdateCheck);
}

/** For a store that a newer version has written. */
function MailUpdateScreen() {
  return (
    <NoticeBlock
      icon="mail"
      title="Update orvu to use Email"
      body={<span role="alert">{mailStoreTooNewMessage}</span>}
      actions={<StepButton label="Check for updates" onClick={checkForUpdates} />}
    />
  );
}

/** Stands in for the mailbox until mail is set up. */
export function MailWelcome() {
  // The store's error may be absent, so it is parsed only when there is one.
  const openError = mailStoreError.value === null ? null : parseMailError(mailStoreError.value);
  // This comes before the step is looked up: with a store that this version can't use, no step of
  // the wizard would help.
  if (openError?.code === mailStoreTooNewCode) return <MailUpdateScreen />;
  const step = shownOnboardingStep.value;
  // A page without a dot of its own uses its step name.
  const { title, dot = step, body, footer } = pages[step];
  // An error from the wizard's own actions goes before the one from opening the store, as it
  // answers what the user has just done.
  const error = mailOnboardingError.value ?? openError?.message ?? null;
  // The key makes each step a new tree, so nothing typed or focused in one step carries over into
  // the next.
  return (
    <div key={step} class="orvu-mail-ob">
      <h1 class="orvu-page-title">{title}</h1>
      <Dots current={dot} />
      {body(error)}
      <ErrorLine error={error} />
      {footer && (
        <div ref={liftToasts} class="orvu-mail-ob-footer">
          {footer(error)}
        </div>
      )}
    </div>
  );
}
