import { errorText, withoutKinds } from '../../src/shared/errorText';
import { toastError } from '../../src/shared/toast/toast';

/** Twice the same, when neither a file nor a copy could be written. */
const bothReasons = / \(.+\) and no sidecar could be written \(.+\)/s;

/** What went wrong in a line for people, who don't need the codes by which programs tell failures apart. */
export function readableFailure(error: unknown): string {
  // An error of the page isn't one of this window, and its text begins with its kind.
  const text = withoutKinds(errorText(error).replace(/^Error: /, '')).replace(bothReasons, '');
  // A sentence begins with a capital, a path as it does.
  return text.replace(/^[a-z]+(?= )/, (word) => word.charAt(0).toUpperCase() + word.slice(1));
}

/** For menus and toasts: does it, and says what went wrong. Answers whether it was done. */
export function telling(work: () => Promise<void>): () => Promise<boolean> {
  return async () => {
    try {
      await work();
      return true;
    } catch (error) {
      tellFailure(error);
      return false;
    }
  };
}

/** Says it in one line at the foot of the screen. */
export function tellFailure(error: unknown): void {
  toastError(readableFailure(error));
}
