/** Failures of the host are plain texts; their kinds are told apart by how they begin. */
export function isConflict(error: unknown): boolean {
  return errorText(error).startsWith('ORVU_CONFLICT');
}

export function isNotFound(error: unknown): boolean {
  return errorText(error).startsWith('ORVU_NOT_FOUND');
}

/** What to show of anything that was thrown. */
export function errorText(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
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
