import { errorText } from './errorText';

/** What was asked for, or the words that say why there is none. */
export type Outcome<T> = { readonly result: T } | { readonly failure: string };

/** For a failure that is shown where the result would have stood. */
export function resultOrFailure<T>(ask: () => T): Outcome<T> {
  try {
    return { result: ask() };
  } catch (error) {
    return { failure: errorText(error) };
  }
}
