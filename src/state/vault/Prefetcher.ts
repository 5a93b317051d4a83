import { computed } from '@preact/signals';
import { BoundedCache } from '../../shared/boundedCache';
import { wholeVault } from './cacheUntilChange';

const mostAnswers = 32;

/**
 * Calls the host ahead of need, in a pause, since a call blocks the page. Whoever fetches next gets that answer, unless the
 * vault has changed since. It serves once, so it is never older than the note that is being read.
 */
export class Prefetcher<Details extends readonly unknown[], Answer> {
  private readonly answers = computed(() => {
    wholeVault();
    return new BoundedCache<string, Answer>(mostAnswers);
  });

  constructor(private readonly call: (...details: Details) => Answer) {}

  /** Throws what the call throws. */
  prefetch(...details: Details): Answer {
    const answers = this.answers.peek();
    const key = JSON.stringify(details);
    const answer = answers.get(key) ?? this.call(...details);
    answers.set(key, answer);
    return answer;
  }

  readonly fetch = (...details: Details): Answer => {
    const answers = this.answers.peek();
    const key = JSON.stringify(details);
    const prefetched = answers.get(key);
    answers.delete(key);
    return prefetched ?? this.call(...details);
  };
}
