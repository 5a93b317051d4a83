import { errorText } from '../shared/errorText';

export { errorText };

/** Whether a write was refused because the file is no longer the expected one. Kinds of failure are told by prefix. */
export function isConflict(error: unknown): boolean {
  return errorText(error).startsWith('ORVU_CONFLICT');
}

/** A failure as people read it, without the kinds by which programs tell them apart. */
export function withoutKinds(failure: string): string {
  return failure.replace(/\bORVU_[A-Z_]+: /g, '');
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
