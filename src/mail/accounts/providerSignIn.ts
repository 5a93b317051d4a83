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

const mailPendingSignIn = signal<{ readonly req: string; readonly provider: MailProvider } | null>(null);

export const pendingProviderName = () => (mailPendingSignIn.value?.provider === 'microsoft' ? 'Microsoft' : 'Google');

/** Why the host can't sign in to a provider. */
export const unconfiguredProviders = signal<Readonly<Partial<Record<MailProvider, string>>>>({});

export async function startProviderSignIn(provider: MailProvider, address: string): Promise<void> {
  mailOnboardingError.value = null;
  const { state, error } = await startMailRunner();
  if (state !== 'running') {
    mailOnboardingError.value = state === 'no-keyring' ? keyringText : (error ?? notRunningText);
    return;
  }
  const req = randomUuid();
  mailPendingSignIn.value = { req, provider };
  mailAuthUrl.value = null;
  goToStep('connecting');
  if (await sendMailControl({ t: 'auth-start', req, provider, login_hint: address.trim() || null })) return;
  mailPendingSignIn.value = null;
  goToStep('provider');
  mailOnboardingError.value = notRunningText;
}

export function cancelProviderSignIn(): void {
  const pending = mailPendingSignIn.peek();
  if (pending) void sendMailControl({ t: 'auth-cancel', req: pending.req });
  mailPendingSignIn.value = null;
  goToStep('provider');
}

/** Moves the wizard on when the pending sign-in ends. Answers the function that stops listening. */
export function watchProviderSignIn(): () => void {
  return onMailEvent((event) => {
    const pending = mailPendingSignIn.peek();
    if ((event.t !== 'auth-done' && event.t !== 'auth-error') || event.req !== pending?.req) return;
    mailPendingSignIn.value = null;
    if (event.t === 'auth-done') goToStep('accounts');
    else if (event.code === 'mail_provider_unconfigured') {
      unconfiguredProviders.value = { ...unconfiguredProviders.peek(), [pending.provider]: event.message };
      goToStep('provider');
    } else mailOnboardingError.value = event.message;
  });
}
