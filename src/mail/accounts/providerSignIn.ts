/*
 * Runs the sign-in with a mail provider, from starting the runner to moving the wizard on. Start,
 * cancel and the runner's events share pendingSignIn, which holds at most one attempt and the
 * function that stops listening for it. A fresh id ties the events to their attempt.
 */
import { signal } from '@preact/signals';
import { randomUuid } from '../../shared/randomId';
import { startMailRunner } from '../mailRunner';
import { mailAuthUrl, onMailEvent } from '../mailState';
import { sendMailControl } from '../sendMailControl';
import { goToStep, mailOnboardingError } from './onboarding';

export type MailProvider = 'gmail' | 'microsoft';

export const notRunningText = "Mail isn't running.";
const keyringText =
  'No system keyring is available. On Linux unlock or install gnome-keyring or KWallet; on macOS and Windows sign in to your user account.';

/** The provider that was asked last. */
const signInProvider = signal<MailProvider>('gmail');
let pendingSignIn: { readonly req: string; readonly stopWatching: () => void } | null = null;

export const signInProviderName = () => (signInProvider.value === 'microsoft' ? 'Microsoft' : 'Google');

/** Why the host can't sign in to a provider. */
export const unconfiguredProviders = signal<Readonly<Partial<Record<MailProvider, string>>>>({});

export async function startProviderSignIn(provider: MailProvider, address: string): Promise<void> {
  mailOnboardingError.value = null;
  // The runner has to be up before the wizard moves, so a failure here leaves the user at the
  // present step with the reason.
  const { state, error } = await startMailRunner();
  if (state !== 'running') {
    mailOnboardingError.value = state === 'no-keyring' ? keyringText : (error ?? notRunningText);
    return;
  }
  // Drops the listener of an earlier attempt, which could otherwise still move the wizard.
  endSignIn();
  const req = randomUuid();
  signInProvider.value = provider;
  // Listening starts before the request is sent, so a quick answer isn't missed.
  pendingSignIn = { req, stopWatching: watchSignIn(req, provider) };
  mailAuthUrl.value = null;
  goToStep('connecting');
  if (await sendMailControl({ t: 'auth-start', req, provider, login_hint: address.trim() || null })) return;
  endSignIn();
  goToStep('provider');
  // Set after goToStep, which clears the error.
  mailOnboardingError.value = notRunningText;
}

export function cancelProviderSignIn(): void {
  // Sent before endSignIn, which forgets the id.
  if (pendingSignIn) void sendMailControl({ t: 'auth-cancel', req: pendingSignIn.req });
  endSignIn();
  goToStep('provider');
}

function endSignIn(): void {
  pendingSignIn?.stopWatching();
  pendingSignIn = null;
}

/** Moves the wizard on when the sign-in ends, whatever is on the screen by then. */
function watchSignIn(req: string, provider: MailProvider): () => void {
  return onMailEvent((event) => {
    // Events of other kinds or other attempts are passed over.
    if ((event.t !== 'auth-done' && event.t !== 'auth-error') || event.req !== req) return;
    endSignIn();
    if (event.t === 'auth-done') goToStep('accounts');
    else if (event.code === 'mail_provider_unconfigured') {
      // The reason is kept per provider, so its card stays disabled while the other can still be
      // picked.
      unconfiguredProviders.value = { ...unconfiguredProviders.peek(), [provider]: event.message };
      goToStep('provider');
    } else mailOnboardingError.value = event.message;
  });
}
