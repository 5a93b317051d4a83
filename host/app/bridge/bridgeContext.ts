import type { AnswerOf, ArgumentsOf, HostCalls } from '../../../src/bridge/records/contract';

/** What answering a request in the browser takes beside the browser. */
export interface BridgeContext {
  readonly assetOrigin: string;
  /** Asks the host, as the page would. */
  readonly call: <Name extends keyof HostCalls>(
    method: Name,
    args: ArgumentsOf<HostCalls[Name]>,
  ) => AnswerOf<HostCalls[Name]>;
}
