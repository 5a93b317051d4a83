import { useState } from 'preact/hooks';
import { TextButton } from '../../shared/controls/TextButton';
import { toastMailError } from '../mailErrors';
import { mailRunnerExited, mailRunnerState, startMailRunner } from '../mailRunner';
import { bumpMail } from '../mailState';

const troubles: Readonly<Record<string, string>> = {
  busy: 'Another program is using this mailbox. What it fetches shows up here.',
  error: "New email isn't being fetched.",
  exited: 'Fetching email stopped. It starts again shortly.',
  'no-keyring': "New email can't be fetched: there is no safe place for passwords on this device.",
  'no-binary': "New email can't be fetched: this version of orvu lacks the program for it.",
};

/** Starts the runner without waiting for the supervisor. A store that failed is opened again once the runner is ready. */
export function RestartButton() {
  const [isStarting, setStarting] = useState(false);
  const restart = async () => {
    setStarting(true);
    const { error } = await startMailRunner();
    setStarting(false);
    bumpMail();
    if (error) toastMailError(error);
  };
  return <TextButton label="Try again" disabled={isStarting} onClick={restart} />;
}

/** One line above a list while no mail is being fetched. What is there can still be read. */
export function RunnerNotice() {
  const text = troubles[mailRunnerExited.value ? 'exited' : (mailRunnerState.value ?? '')];
  if (!text) return null;
  return (
    <p class="orvu-mail-notice" role="status">
      <span>{text}</span>
      <RestartButton />
    </p>
  );
}
