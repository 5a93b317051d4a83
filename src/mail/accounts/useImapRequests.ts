/*
 * Sends requests to the mail runner and matches each answer, which comes back later as a mail
 * event, to the request it belongs to. `ask` stores a fresh id with the request's kind in
 * `pending`, then hands the message over. The event listener compares ids, calls the fitting
 * callback or sets `error`, and clears `pending`, which ends `busy`.
 */
import { useSignal } from '@preact/signals';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { ImapConfig, MailControlMessage } from '../../bridge/records/mail';
import { mailControl, mailRunnerStart } from '../../bridge/services/mail';
import { randomUuid } from '../../shared/randomId';
import { parseMailError } from '../mailErrors';
import { onMailEvent } from '../mailState';
import { notRunningText } from './providerSignIn';

type RequestKind = 'discover' | 'add';

interface ImapAnswers {
  readonly onDiscovered: (config: ImapConfig) => void;
  readonly onAdded: (account: string) => void;
}

/**
 * A runner in any other state than running gets no message. Its own `error`, if it has one,
 * becomes the text that is thrown.
 */
async function handToRunner(message: MailControlMessage): Promise<void> {
  const runner = await mailRunnerStart();
  const { ok, error } = runner.state === 'running' ? await mailControl(message) : { ...runner, ok: false };
  if (!ok) throw new Error(error ?? notRunningText);
}

/** What the account form asks of the runner. Only the answer to the latest request counts. */
export function useImapRequests(answers: ImapAnswers) {
  const pending = useSignal<{ readonly req: string; readonly kind: RequestKind } | null>(null);
  const [error, setError] = useState<string | null>(null);
  // The listener below is attached once, so it reads the callbacks through this ref. Without it,
  // it would keep calling those of the first render.
  const latest = useRef(answers);
  latest.current = answers;

  useLayoutEffect(
    () =>
      onMailEvent((event) => {
        const asked = pending.peek();
        if (!('req' in event) || event.req !== asked?.req) return;
        if (event.t === 'auth-error') setError(event.message);
        else if (event.t === 'auth-done' && asked.kind === 'add') latest.current.onAdded(event.account.id);
        else if (event.t !== 'imap-discovered' || asked.kind !== 'discover') return;
        else if (event.config) latest.current.onDiscovered(event.config);
        pending.value = null;
      }),
    [],
  );

  const ask = (kind: RequestKind, message: (req: string) => MailControlMessage) => {
    const req = randomUuid();
    pending.value = { req, kind };
    setError(null);
    handToRunner(message(req)).catch((failure: unknown) => {
      // A late failure of an earlier request must not end the newer one or show its error.
      if (pending.peek()?.req !== req) return;
      pending.value = null;
      setError(parseMailError(failure).message);
    });
  };
  return { busy: pending.value?.kind ?? null, error, ask };
}
