import { errorText, withoutKinds } from '../shared/errorText';

export { errorText, withoutKinds };

/** Whether a write was refused because the file is no longer the expected one. Kinds of failure are told by prefix. */
export function isConflict(error: unknown): boolean {
  return errorText(error).startsWith('ORVU_CONFLICT');
}

/** Whether a file could not be read because its bytes are no text. */
export function isNotText(failure: string): boolean {
  return failure.includes('not valid UTF-8');
}

const unsupportedBlock = /^ORVU_FM_UNSUPPORTED: cannot safely edit frontmatter of [^:]*: (.*)$/s;

/** Why a property could not be written, without the path that the reader knows anyway. */
export function frontmatterErrorReason(message: string): string {
  return unsupportedBlock.exec(message)?.[1] ?? message.replace(/^ORVU_FM_UNSUPPORTED:\s*/, '');
}

/** "due" of "due should be a date": problems that the host reports begin with the property's name. */
export function firstWord(text: string): string {
  return /^\S*/.exec(text)?.[0] ?? '';
}
