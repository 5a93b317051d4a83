import { batch, computed, effect, type ReadonlySignal, signal } from '@preact/signals';
import { subscribeMailExit } from '../bridge/pushHubs';
import type { MailRunnerState } from '../bridge/records/mail';
import { mailBackupSync } from '../bridge/services/backup';
import { mailRunnerStart } from '../bridge/services/mail';
import { refreshMailBackupStatus, setMailRestoreOffers } from '../live/backup/mailBackup';
import { stopAll } from '../shared/stopAll';
import { whenStill } from '../shared/whenStill';
import { keepPolicyUndoWindow } from './approvals/agentPolicy';
import { bringBackUndo, watchSendEvents } from './drafts/undoSend';
import { parseMailError, withMailStore } from './mailErrors';
import { mailOnScreen, pageVisible, watchPageVisibility } from './mailOnScreen';
import { bumpMail, mailLockHolder, mailRunnerIssue, onMailEvent } from './mailState';
import { subscribeMailOpens } from './routes';
import { sendMailControl } from './sendMailControl';

type RunnerState = MailRunnerState['state'] | null;
type Stop = () => void;

const tickMs = 15_000;
const longestBackOffMs = 300_000;
const dataVersionPollMs = 2000;

/** States in which asking again would change nothing. */
const settledStates: readonly RunnerState[] = ['running', 'no-binary', 'no-keyring'];

const state = signal<RunnerState>(null);
const exited = signal(false);

/** What the host said last; null before that, and after the runner has ended. */
export const mailRunnerState: ReadonlySignal<RunnerState> = state;

/** The runner ended, and the host has said nothing of it since. */
export const mailRunnerExited: ReadonlySignal<boolean> = exited;

function record(answer: MailRunnerState | null, hasExited = false): void {
  const next = answer?.state ?? null;
  batch(() => {
    state.value = next;
    exited.value = hasExited;
    mailRunnerIssue.value = next === 'no-keyring' || next === 'no-binary' ? next : null;
    mailLockHolder.value = next === 'busy' ? (answer?.holder ?? { pid: 0, kind: 'cli' }) : null;
  });
}

/** Asks the host for the runner and records the answer. A rejected request is the state "error". */
export async function startMailRunner(): Promise<MailRunnerState> {
  const answer = await mailRunnerStart().catch(
    (failure: unknown): MailRunnerState => ({ state: 'error', error: parseMailError(failure).message }),
  );
  record(answer);
  return answer;
}

function hasMailAccounts(): boolean {
  return withMailStore(false, (store) => store.accounts().length > 0);
}

async function loadRestoreOffers(): Promise<void> {
  setMailRestoreOffers(
    await mailBackupSync()
      .then(({ offers }) => offers)
      .catch(() => []),
  );
  bumpMail();
  await refreshMailBackupStatus();
}

/** Runs something now and then, but only while there is a need: an idle page shouldn't wake the phone. */
function everyWhile(isNeeded: () => boolean, ms: number, run: () => void): Stop {
  const isOn = computed(isNeeded);
  return effect(() => {
    if (!isOn.value) return undefined;
    const timer = setInterval(run, ms);
    return () => clearInterval(timer);
  });
}

function onRunnerReady(run: () => void): Stop {
  return onMailEvent((event) => {
    if (event.t === 'ready' && event.kind === 'app') run();
  });
}

/** Starts the runner now and whenever it isn't running, waiting twice as long after each failure. */
function keepRunning(): Stop[] {
  let isStarting = false;
  let failures = 0;
  let notBefore = 0;
  const backOff = () => {
    failures += 1;
    notBefore = Date.now() + Math.min(tickMs * 2 ** failures, longestBackOffMs);
  };
  const attempt = async () => {
    if (isStarting || !hasMailAccounts()) return;
    isStarting = true;
    const answer = await startMailRunner();
    isStarting = false;
    if (answer.state === 'running' || answer.state === 'busy') failures = 0;
    else if (answer.state === 'error') backOff();
  };
  void attempt();
  return [
    subscribeMailExit(() => {
      record(null, true);
      backOff();
    }),
    onRunnerReady(() => {
      failures = 0;
      record({ state: 'running' });
    }),
    everyWhile(
      () => pageVisible.value && !settledStates.includes(state.value),
      tickMs,
      () => {
        if (Date.now() >= notBefore) whenStill('mail runner', () => void attempt());
      },
    ),
  ];
}

/** Tells the runner whether mail is on screen. One that has just come up is told in any case. */
function reportFocus(): Stop[] {
  let told: boolean | null = null;
  const tell = (on: boolean) => {
    told = on;
    void sendMailControl({ t: 'focus', on });
  };
  return [
    onRunnerReady(() => tell(mailOnScreen.peek())),
    effect(() => {
      const on = mailOnScreen.value;
      if (on !== told && state.peek() === 'running') tell(on);
    }),
  ];
}

/** While another process holds the store, no event tells of its writes. */
function pollDataVersion(): Stop {
  let seen: string | null = null;
  const isNeeded = () => state.value === 'busy' && mailOnScreen.value;
  return everyWhile(isNeeded, dataVersionPollMs, () => {
    const version = withMailStore(seen, (store) => JSON.stringify(store.dataVersion()));
    if (seen !== null && version !== seen) bumpMail();
    seen = version;
  });
}

function watchRestoreOffers(): Stop {
  const load = () => void loadRestoreOffers();
  load();
  addEventListener('focus', load);
  return () => removeEventListener('focus', load);
}

/** Keeps the runner going while the vault has accounts, and wires what listens to mail for the whole page. */
export function superviseMailRunner(): Stop {
  return stopAll([
    watchPageVisibility(),
    ...keepRunning(),
    ...reportFocus(),
    pollDataVersion(),
    watchSendEvents(),
    bringBackUndo(),
    subscribeMailOpens(),
    keepPolicyUndoWindow(),
    watchRestoreOffers(),
    () => record(null),
  ]);
}
