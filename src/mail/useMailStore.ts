import { useEffect, useMemo, useState } from 'preact/hooks';
import type { MailStore } from '../bridge/mailStore';
import { parseMailError, requireMailStore, withMailStore } from './mailErrors';
import { mailRevision } from './mailState';

/** What a component draws from the store: read once for each revision and each change of `inputs`. */
export function useMailRead<T>(fallback: T, read: (store: MailStore) => T, inputs: readonly unknown[]): T {
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names the inputs
  const last = useMemo(() => ({ value: fallback }), inputs);
  // biome-ignore lint/correctness/useExhaustiveDependencies: as above
  return useMemo(() => {
    last.value = withMailStore(fallback, read, last.value);
    return last.value;
  }, [mailRevision.value, last]);
}

interface Outcome<T> {
  readonly answer?: T;
  readonly error?: string;
}

/** Asks the store whenever `inputs` change. The last outcome stays until the next; one that comes too late is dropped. */
export function useMailRequest<T>(ask: (store: MailStore) => Promise<T>, inputs: readonly unknown[]): Outcome<T> {
  const [outcome, setOutcome] = useState<Outcome<T>>({});
  useEffect(() => {
    let isWanted = true;
    const settle = (next: Outcome<T>) => isWanted && setOutcome(next);
    (async () => ask(requireMailStore()))().then(
      (answer) => settle({ answer }),
      (failure: unknown) => settle({ error: parseMailError(failure).message }),
    );
    return () => {
      isWanted = false;
    };
    // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names the inputs
  }, inputs);
  return outcome;
}
