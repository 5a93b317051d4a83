import { errorText } from '../../bridge/hostErrors';

/** A failure of a shared folder, without the code before it. */
export function shareErrorText(error: unknown): string {
  return errorText(error).replace(/^[a-z_]+: /, '');
}

/**
 * A failure of a web link, without the code before it. Here a code may have digits, and what the desktop's channel puts
 * before it goes too.
 */
export function linkErrorText(error: unknown): string {
  return errorText(error)
    .replace(/^Error invoking remote method '[^']*': (Error: )?/, '')
    .replace(/^[a-z0-9_]+: /, '');
}
