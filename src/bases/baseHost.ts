import type { BaseEditOp, BaseResult, BaseSort, BaseViewConfig } from '../bridge/records/bases';
import { vaultStore } from '../bridge/vaultStore';
import { type Outcome, resultOrFailure } from '../shared/resultOrFailure';
import { Prefetcher } from '../state/vault/Prefetcher';

/** The path of a base file or, with a line break in it, the source of a base. */
export type BaseSpec = string;

/** The file that a spec names; null for source. */
export function basePathOf(spec: BaseSpec): string | null {
  return spec.includes('\n') ? null : spec;
}

export type BaseAnswer = Outcome<BaseResult>;

/** One view of a base. Notes prefetch those that come into sight next. */
export const basePrefetcher = new Prefetcher((spec: BaseSpec, thisPath: string | null, view: number) =>
  vaultStore().base(spec, thisPath, view),
);

/** Has the host work out one view. `thisPath` is the note that shows it. */
export function evaluateBase(spec: BaseSpec, thisPath: string | null, view: number): BaseAnswer {
  return resultOrFailure(() => basePrefetcher.fetch(spec, thisPath, view));
}

/** Changes a base file. Null when that worked, else the host's text. */
export function updateBaseFile(path: string, ops: readonly BaseEditOp[]): string | null {
  const outcome = resultOrFailure(() => ops.length > 0 && vaultStore().baseUpdate(path, ops));
  return 'failure' in outcome ? outcome.failure : null;
}

/** The source of a base after some edits; null when there were none. */
export function updateBaseSource(source: string, ops: readonly BaseEditOp[]): Outcome<string | null> {
  return resultOrFailure(() => (ops.length > 0 ? vaultStore().baseUpdateSource(source, ops) : null));
}

/** The keys that group a view, or stop that. The order of the columns of a board belongs to the property that it had. */
export function groupByKeys({ group_by, column_order }: BaseViewConfig, groupBy: BaseSort | null) {
  const isOther = column_order !== null && groupBy?.property !== group_by?.property;
  return [['groupBy', groupBy] as const, ...(isOther ? [['columnOrder', null] as const] : [])];
}

/** The edit that sets one key of a view; null removes it. */
export function viewSet(view: number, key: string, value: unknown): BaseEditOp {
  return { op: 'viewSet', view, key, value };
}
