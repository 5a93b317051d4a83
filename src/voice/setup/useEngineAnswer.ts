import { useEffect, useState } from 'preact/hooks';

/** Asks on mount, and again when `key` changes. Null until there is an answer; what comes too late is dropped. */
export function useEngineAnswer<Answer>(
  ask: () => Promise<Answer>,
  key?: unknown,
  onFailure?: (error: unknown) => void,
): Answer | null {
  const [answer, setAnswer] = useState<Answer | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only `key` asks again
  useEffect(() => {
    let isWanted = true;
    ask().then(
      (given) => isWanted && setAnswer(given),
      (error: unknown) => isWanted && onFailure?.(error),
    );
    return () => {
      isWanted = false;
    };
  }, [key]);
  return answer;
}
