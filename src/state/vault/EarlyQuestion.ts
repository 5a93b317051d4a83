import { computed } from '@preact/signals';
import { BoundedCache } from '../../shared/boundedCache';
import { wholeVault } from './cacheUntilChange';

const mostAnswers = 32;

/**
 * A question to the host that can be asked ahead, in a pause: it blocks the page. Whoever asks next gets that answer, unless
 * the vault has changed since. It serves once, so it is never older than the note that is being read.
 */
export class EarlyQuestion<Details extends readonly unknown[], Answer> {
  private readonly answers = computed(() => {
    wholeVault();
    return new BoundedCache<string, Answer>(mostAnswers);
  });

  constructor(private readonly put: (...details: Details) => Answer) {}

  /** Fails as the question does. */
  askAhead(...details: Details): Answer {
    const answers = this.answers.peek();
    const key = JSON.stringify(details);
    const answer = answers.get(key) ?? this.put(...details);
    answers.set(key, answer);
    return answer;
  }

  readonly ask = (...details: Details): Answer => {
    const answers = this.answers.peek();
    const key = JSON.stringify(details);
    const early = answers.get(key);
    answers.delete(key);
    return early ?? this.put(...details);
  };
}
