import type { HostCalls } from '../../../src/bridge/records/contract';
import { fromBase64 } from '../../core/base64';
import { sha256Hex } from '../../core/contentHash';
import { isHostAway } from './listenToHost';

/** The Fetch standard's limit for keep-alive requests, all those of a page together. */
const lastBytesLimit = 65_536;

/** What fields store when they are left. The page goes without an answer. */
const storedByFields: readonly string[] = ['propSet', 'sheetSetMany'] satisfies (keyof HostCalls)[];

function isStoredByField(method: string, argsJson: string): boolean {
  return storedByFields.includes(method) || (method === 'host.mail' && argsJson.startsWith('["updateDraft"'));
}

/**
 * What is written while the page goes away, which is when editors save. Chromium refuses synchronous XHR then, so these
 * writes are sent without waiting for the answer.
 */
export class LastWrites {
  isLeaving = false;
  private sentBytes = 0;
  /** Files that couldn't be written the last time, by their path as it stands in the arguments. */
  private readonly failing = new Set<string>();

  constructor() {
    const leave = () => {
      this.isLeaving = true;
      // A page that stays gets to run this.
      setTimeout(() => {
        this.isLeaving = false;
        this.sentBytes = 0;
      });
    };
    // The window around the page hears of it first, and has the page save.
    for (const place of new Set([window, window.parent])) {
      for (const name of ['beforeunload', 'pagehide']) place.addEventListener(name, leave, { capture: true });
    }
  }

  /** Takes note of how a write went, and gives its answer back. */
  seen(argsJson: string, answer: string): string {
    // In a conflict the text is safe: the server puts it into a copy.
    const hasFailed = answer.startsWith('{"err"') && !answer.startsWith('{"err":"ORVU_CONFLICT');
    if (hasFailed) this.failing.add(pathIn(argsJson));
    else this.failing.delete(pathIn(argsJson));
    return answer;
  }

  /**
   * Sends a call that writes, and gives its envelope, with the hash that a written file will have. Null for other calls, and
   * when the page shouldn't count on it, so that the browser may ask before the text is gone.
   */
  send(method: string, argsJson: string, body: (more: string) => string | Blob): string | null {
    const isField = isStoredByField(method, argsJson);
    if (isHostAway() || !(isField || method === 'write')) return null;
    const isFailing = this.failing.has(pathIn(argsJson));
    const bytes = new Blob([body(isField || isFailing ? '' : ',"leaving":true')]);
    this.sentBytes += bytes.size;
    void fetch('./host/call', { method: 'POST', body: bytes, keepalive: this.sentBytes <= lastBytesLimit });
    if (isField) return '{"ok":null}';
    return isFailing ? null : JSON.stringify({ ok: { hash: hashOf(JSON.parse(argsJson)[1]) } });
  }
}

function pathIn(argsJson: string): string {
  return /^\["(?:[^"\\]|\\.)*"/.exec(argsJson)?.[0] ?? '';
}

function hashOf(content: string | { readonly base64: string }): string {
  return sha256Hex(typeof content === 'string' ? new TextEncoder().encode(content) : fromBase64(content.base64));
}
