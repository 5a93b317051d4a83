import { toast } from '../../src/shared/toast/toast';
import { failureText } from '../core/failures';

/** What went wrong, without the codes by which programs tell failures apart. */
export function readableFailure(error: unknown): string {
  return failureText(error).replace(/\bORVU_[A-Z_]+: /g, '');
}

/** Says it in one line at the foot of the screen. */
export function tellFailure(error: unknown): void {
  toast(readableFailure(error), undefined, 'error');
}
