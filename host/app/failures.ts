import { toast } from '../../src/shared/toast/toast';
import { failureText } from '../core/failures';

const codes = /\bORVU_[A-Z_]+: /g;
/** Twice the same, when neither a file nor a copy could be written. */
const bothReasons = / \(.+\) and no sidecar could be written \(.+\)/s;

/** What went wrong in a line for people, who don't need the codes by which programs tell failures apart. */
export function readableFailure(error: unknown): string {
  return failureText(error).replace(codes, '').replace(bothReasons, '');
}

/** Says it in one line at the foot of the screen. */
export function tellFailure(error: unknown): void {
  toast(readableFailure(error), undefined, 'error');
}
