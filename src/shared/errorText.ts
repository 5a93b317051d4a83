/** What to show of anything that was thrown. */
export function errorText(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

/** A failure as people read it, without the kinds by which programs tell them apart. */
export function withoutKinds(failure: string): string {
  return failure.replace(/\bORVU_[A-Z_]+: /g, '');
}
