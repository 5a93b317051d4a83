import { useLayoutEffect, useState } from 'preact/hooks';
import { mailStore } from '../../bridge/mailStore';
import type { MailBodyContent, MailMessage } from '../../bridge/records/mail';
import { parseMailError } from '../mailErrors';
import { onMailEvent } from '../mailState';
import { sendMailControl } from '../sendMailControl';
import { mailAssetOrigin } from './mailFrameDocument';

/** The body of a message, and a way to have it downloaded. Neither `body` nor `error` while it is on its way. */
export function useMailBody({ key, thread, bodyState }: MailMessage, remoteImages: boolean) {
  const store = mailStore();
  const [body, setBody] = useState<MailBodyContent | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [busy, setBusy] = useState(false);
  const [downloads, setDownloads] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new state and a finished download each mean another answer
  useLayoutEffect(() => {
    let isCurrent = true;
    setError(null);
    store?.body(key, remoteImages, `${mailAssetOrigin()}/__mail/cid/${key}`).then(
      (answer) => {
        if (!isCurrent) return;
        setBody(answer);
        if (answer.state !== 'none') setBusy(false);
      },
      (failure: unknown) => {
        if (!isCurrent) return;
        setBody(null);
        setBusy(false);
        setError(parseMailError(failure).message);
      },
    );
    return () => {
      isCurrent = false;
    };
  }, [store, key, bodyState, remoteImages, downloads]);

  useLayoutEffect(() => {
    if (!busy) return;
    return onMailEvent((event) => {
      if (event.t !== 'changed' || (event.threads && !event.threads.includes(thread))) return;
      setBusy(false);
      // `bodyState` stays the same for a body that was there all along, and only failed to be read.
      setDownloads((count) => count + 1);
    });
  }, [busy, thread]);

  const download = async () => {
    setBusy(true);
    if (!(await sendMailControl({ t: 'fetch-body', message: key }))) setBusy(false);
  };
  return { body, error: busy ? null : error, busy, download };
}
