import { isPlainObject } from '../shared/recordRules';

/** What the host puts on the page before its script runs. All arguments and answers are JSON text. */
export interface OrvuHost {
  /** Blocks, and answers a `BridgeEnvelope`. */
  call(token: string, method: string, argsJson: string): string;
  /** Returns at once; the answer comes through `__orvuResolve`. */
  request(token: string, id: number, method: string, argsJson: string): void;
  event(token: string, name: string, payloadJson: string): void;
}

/** What a call answers. `err` wins when both are there. */
export type BridgeEnvelope = { readonly ok: unknown } | { readonly err: unknown };

declare global {
  var orvuHost: OrvuHost | undefined;
}

const installedHost = globalThis.orvuHost;
let bridgeToken = '';

/** Every call, request and event carries it from now on. */
export function setBridgeToken(token: string): void {
  bridgeToken = token;
}

/** The bridge and the token to use with it. Fails when the page was opened without a host. */
export function openBridge(): { readonly host: OrvuHost; readonly token: string } {
  if (!installedHost) throw new Error('ORVU_ERROR: the orvuHost bridge is not installed');
  return { host: installedHost, token: bridgeToken };
}

/**
 * Asks the host and blocks the page until it answers. `T` is what the contract promises for the method; nothing checks
 * it. A refusal is thrown with the host's own text.
 */
export function callHost<T = unknown>(method: string, args: readonly unknown[] = []): T {
  const { host, token } = openBridge();
  return unwrap(host.call(token, method, JSON.stringify(args))) as T;
}

/** Tells the host something. There is no answer. */
export function sendHostEvent(name: string, payload: unknown): void {
  sendHostEventText(name, JSON.stringify(payload));
}

/** The same for a payload that is JSON text already, so that senders can compare it with the last one. */
export function sendHostEventText(name: string, payloadJson: string): void {
  const { host, token } = openBridge();
  host.event(token, name, payloadJson);
}

function unwrap(reply: string): unknown {
  const envelope: unknown = JSON.parse(reply);
  if (isPlainObject(envelope)) {
    if ('err' in envelope) throw new Error(String(envelope.err));
    if ('ok' in envelope) return envelope.ok;
  }
  throw new Error(`ORVU_ERROR: malformed bridge envelope: ${reply.slice(0, 120)}`);
}
