import { errorText } from '../../src/shared/errorText';
import type { Connection, Json } from './host';

/** The answer to a blocking call as the page reads it: JSON text with either `ok` or `err`. */
export function envelope(answer: () => unknown): string {
  try {
    return JSON.stringify({ ok: answer() ?? null });
  } catch (error) {
    return JSON.stringify({ err: errorText(error) });
  }
}

export function callEnvelope(connection: Connection, method: string, args: readonly Json[]): string {
  return envelope(() => connection.call(method, args));
}

/** How a request ended: whether it went well, and the value or failure text as JSON. */
export interface RequestAnswer {
  readonly ok: boolean;
  readonly result: string;
}

export async function requestAnswer(
  connection: Connection,
  method: string,
  args: readonly Json[],
): Promise<RequestAnswer> {
  try {
    return { ok: true, result: JSON.stringify((await connection.request(method, args)) ?? null) };
  } catch (error) {
    return { ok: false, result: JSON.stringify(errorText(error)) };
  }
}
