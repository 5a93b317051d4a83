import { useRef, useState } from 'preact/hooks';

/** For a form that asks the host: `step` is busy while it runs, and its failure becomes the message. */
export function useSteps(describe: (error: unknown) => string) {
  const [busy, setBusy] = useState(false);
  const [message, setMessage] = useState('');
  const running = useRef(0);

  function step(work: () => Promise<void>): void {
    running.current++;
    setBusy(true);
    setMessage('');
    work()
      .catch((error: unknown) => setMessage(describe(error)))
      .finally(() => setBusy(--running.current > 0));
  }

  return { busy, message, setMessage, step };
}
