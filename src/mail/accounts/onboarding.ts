/*
 * Decides whether the mail wizard is needed and which step it shows. The chosen step, the wish to
 * add an account and the error are signals, so the wizard follows changes made by any module that
 * calls goToStep.
 */
import { computed, signal } from '@preact/signals';
import { changeMail } from '../changeMail';
import { mailAccounts, readEachRevision } from '../mailState';
import { openMailView } from '../routes';

export type OnboardingStep = 'intro' | 'provider' | 'imap' | 'connecting' | 'accounts' | 'download' | 'agents';

/** Null until the user has gone somewhere. It outlives the screen. */
const mailOnboardingStep = signal<OnboardingStep | null>(null);

/** Opens the wizard although mail is set up. */
const mailAddingAccount = signal(false);

export const mailOnboardingError = signal<string | null>(null);

export const mailOnboarded = readEachRevision(false, (store) => store.meta('onboarded') === '1');

export const mailOnboardingNeeded = computed(
  () => mailAddingAccount.value || mailAccounts.value.length === 0 || !mailOnboarded.value,
);

/**
 * A step the user went to wins. Otherwise adding an account starts at the providers, and existing
 * accounts lead to their list.
 */
export const shownOnboardingStep = computed<OnboardingStep>(() => {
  if (mailOnboardingStep.value) return mailOnboardingStep.value;
  if (mailAddingAccount.value) return 'provider';
  return mailAccounts.value.length > 0 ? 'accounts' : 'intro';
});

export function goToStep(step: OnboardingStep): void {
  // An error belongs to the step it arose in. Code that wants to show one on the new step must set
  // it after this call.
  mailOnboardingError.value = null;
  mailOnboardingStep.value = step;
}

export function finishOnboarding(): void {
  // If the mark can't be stored, the wizard stays where it is and nothing is reset.
  if (!changeMail((store) => store.setMeta('onboarded', '1'))) return;
  mailAddingAccount.value = false;
  mailOnboardingStep.value = null;
  openMailView('inbox');
}
