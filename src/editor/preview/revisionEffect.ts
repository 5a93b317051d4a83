import { StateEffect, type Transaction } from '@codemirror/state';

export const revisionKinds = ['vault', 'links', 'tasks', 'diagrams'] as const;

/** What a preview shows that doesn't stand in its note: files, previews of web pages, tasks, drawings of diagrams. */
export type RevisionKind = (typeof revisionKinds)[number];

/** Tells an editor that something of this kind has changed. */
export const previewRevision = StateEffect.define<RevisionKind>();

/** Whether an editor was told of a change of any kind. */
export function hasRevisionEffect(transactions: readonly Transaction[]): boolean {
  return transactions.some(({ effects }) => effects.some((change) => change.is(previewRevision)));
}
