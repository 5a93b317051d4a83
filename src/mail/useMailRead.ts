import { useMemo } from 'preact/hooks';
import type { MailStore } from '../bridge/mailStore';
import { withMailStore } from './mailErrors';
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
