import { isPlainObject } from '../shared/recordRules';
import type { AnswerOf, ArgumentList, HostCalls } from './records/contract';
import type { PageEvents } from './records/page';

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
 * Asks the host and blocks the page until it answers. The answer's type is the contract's promise; nothing checks it
 * while running. A refusal is thrown with the host's own text.
 */
export function callHost<Name extends keyof HostCalls>(
  method: Name,
  ...[args]: ArgumentList<HostCalls[Name]>
): AnswerOf<HostCalls[Name]> {
  return callHostUntyped(method, args) as AnswerOf<HostCalls[Name]>;
}

/** For a proxy that learns the method's name only while running, and has the contract's types itself. */
export function callHostUntyped(method: string, args: readonly unknown[] = []): unknown {
  const { host, token } = openBridge();
  return unwrap(host.call(token, method, JSON.stringify(args)));
}

/** Tells the host something. There is no answer. */
export function sendHostEvent<Name extends keyof PageEvents>(name: Name, payload: PageEvents[Name]): void {
  sendHostEventText(name, JSON.stringify(payload));
}

/** Tells the host something whose payload is JSON text already, so that senders can compare it with the last one. */
export function sendHostEventText(name: keyof PageEvents, payloadJson: string): void {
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
