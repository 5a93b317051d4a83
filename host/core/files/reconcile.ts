import { diff3Merge } from 'node-diff3';
import type { ReconcileResult } from '../../../src/bridge/records/vault';
import { parseJsonObject } from '../../../src/shared/parseJson';

/**
 * How an edited text (`mine`) and the text now on the disk (`theirs`) go together, both grown from `base`. Strict, since
 * a wrong answer costs somebody text: edits that touch each other are a conflict.
 */
export function reconcile(path: string, base: string, mine: string, theirs: string): ReconcileResult {
  if (theirs === base || theirs === mine) return { kind: 'unchanged' };
  if (mine === base) return { kind: 'swap', theirs };
  const merged = mergeLines(base, mine, theirs);
  if (merged === mine) return { kind: 'unchanged' };
  if (merged === theirs) return { kind: 'swap', theirs };
  if (merged === null || (path.toLowerCase().endsWith('.canvas') && !isJsonObject(merged))) return { kind: 'conflict' };
  return { kind: 'merged', merged };
}

function mergeLines(base: string, mine: string, theirs: string): string | null {
  const regions = diff3Merge(mine.split('\n'), base.split('\n'), theirs.split('\n'));
  const lines = regions.flatMap(({ ok }) => ok ?? []);
  return regions.some(({ conflict }) => conflict) ? null : lines.join('\n');
}

function isJsonObject(text: string): boolean {
  return parseJsonObject(text) !== null;
}
