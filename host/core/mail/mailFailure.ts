/** A failure as the mail screens know it: they show the message only. */
export function mailFailure(code: string, message: string): Error {
  return new Error(`mail_${code}: ${message}`);
}

/** What was looked up, or the failure that says what is missing. */
export function found<T>(value: T | undefined, what: string): T {
  if (value === undefined) throw mailFailure('not_found', `This ${what} is no longer there.`);
  return value;
}
