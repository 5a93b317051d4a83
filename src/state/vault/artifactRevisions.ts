import { type ReadonlySignal, signal } from '@preact/signals';
import { onVaultChanges } from '../../bridge/vaultChanges';

const revisions = signal<ReadonlyMap<string, number>>(new Map());

/** For each kind of view that is built from files of the vault, a number that goes up when one of those changes. */
export const artifactRevisions: ReadonlySignal<ReadonlyMap<string, number>> = revisions;

/** The files behind each kind. The phone has no such view. */
export const artifactPaths = new Map<string, ReadonlySet<string>>();

export function bumpArtifactRevisions(path: string): void {
  const touched = [...artifactPaths].filter(([, paths]) => paths.has(path));
  if (touched.length === 0) return;
  const before = revisions.peek();
  revisions.value = new Map([...before, ...touched.map(([kind]) => [kind, (before.get(kind) ?? 0) + 1] as const)]);
}

/** Called once by the start-up list. */
export function startArtifactRevisions(): void {
  onVaultChanges((events) => {
    for (const { path } of events) bumpArtifactRevisions(path);
  });
}
