import { withFallback } from '../shared/withFallback';
import { openBridge } from './hostCall';
import { errorText } from './hostErrors';
import type { AnswerOf, ArgumentList, HostRequests } from './records/contract';

interface PendingRequest {
  readonly resolve: (value: unknown) => void;
  readonly reject: (error: Error) => void;
}

declare global {
  /** The host answers each request once, in any order. `result` is JSON text: the value, or what went wrong. */
  var __orvuResolve: (id: number, ok: boolean, result: string) => void;
}

const pending = new Map<number, PendingRequest>();
let nextId = 1;

/**
 * Asks the host without blocking. Never throws: every failure rejects the promise. The answer's type is the
 * contract's promise; nothing checks it while running.
 */
export function requestHost<Name extends keyof HostRequests>(
  method: Name,
  ...[args]: ArgumentList<HostRequests[Name]>
): Promise<AnswerOf<HostRequests[Name]>> {
  const id = nextId++;
  return new Promise<unknown>((resolve, reject) => {
    pending.set(id, { resolve, reject });
    try {
      const { host, token } = openBridge();
      host.request(token, id, method, JSON.stringify(args ?? []));
    } catch (error) {
      pending.delete(id);
      reject(error instanceof Error ? error : new Error(errorText(error)));
    }
  }) as Promise<AnswerOf<HostRequests[Name]>>;
}

globalThis.__orvuResolve = (id, ok, result) => {
  const request = pending.get(id);
  if (!request) return;
  pending.delete(id);
  const value = withFallback<unknown>(() => JSON.parse(result), result);
  if (ok) request.resolve(value);
  else request.reject(new Error(typeof value === 'string' ? value : JSON.stringify(value)));
};
