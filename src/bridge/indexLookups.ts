import { withFallback } from '../shared/withFallback';
import type { ReservedProperty, TaskVocabulary } from './records/schema';
import type { DesignSystem, NoteMeta, PageLook, VaultEntry } from './records/vault';
import { vaultStore } from './vaultStore';

/** What the index knows of a file, or null. */
export function noteMeta(path: string): NoteMeta | null {
  return vaultStore().meta(path);
}

/** What the index knows of many files, in the order of their paths, by one call. */
export function noteMetaBatch(paths: readonly string[]): readonly (NoteMeta | null)[] {
  return vaultStore().metaBatch(paths);
}

/** What the index knows of a file that is about to be edited: one that it has missed is indexed first. Never fails. */
export function readMeta(path: string): NoteMeta | null {
  return withFallback(() => {
    const known = noteMeta(path);
    if (!known) vaultStore().reindexPath(path);
    return known ?? noteMeta(path);
  }, null);
}

export function readVaultTree(): readonly VaultEntry[] {
  return vaultStore().tree();
}

/** Notes that link to a path. */
export function backlinksOf(path: string): readonly { readonly from: string }[] {
  return vaultStore().backlinks(path);
}

export function listDesignSystems(): readonly DesignSystem[] {
  return vaultStore().designSystems().map(completeDesignSystem);
}

export function designSystemOfPath(path: string): DesignSystem | null {
  const system = vaultStore().designSystemFor(path);
  return system && completeDesignSystem(system);
}

/** The host may leave out what a design system doesn't have. */
function completeDesignSystem({ name, dir, css, js, guidelines, assets }: DesignSystem): DesignSystem {
  return { name, dir, css: css ?? null, js: js ?? null, guidelines: guidelines ?? null, assets: assets ?? null };
}

export function pageLookOf(path: string): PageLook | null {
  return vaultStore().pageLook(path) ?? null;
}

/** Path to the text in the property `type`. */
export function readTypeIndex(): ReadonlyMap<string, string> {
  return new Map(Object.entries(vaultStore().typeIndex()));
}

export function readReservedProperties(): readonly ReservedProperty[] {
  return vaultStore().reservedProperties();
}

export function readTaskVocabulary(): TaskVocabulary {
  return vaultStore().taskVocabulary();
}

export function readTaskPaths(): readonly string[] {
  return vaultStore().taskPaths();
}

/** How many notes use a property, with the first `limit` of them. */
export function readPropertySurvey(key: string, limit: number) {
  return vaultStore().propertySurvey(key, limit);
}
