import { computed, type ReadonlySignal, untracked } from '@preact/signals';
import type { NoteMeta } from '../../bridge/records/vault';
import { vaultRevision, vaultRevisionChanges } from '../../bridge/vaultChanges';
import { vaultTree } from '../../bridge/vaultTree';
import { BoundedCache } from '../../shared/boundedCache';
import { currentNoteMeta } from './currentNoteMeta';
import { schemaChanges, schemaRevision } from './revisions';

/** What the index said of notes when they were last looked at, but for their words. */
const known = new BoundedCache<string, string>(100);

/** With more changed notes, reading everything anew takes no longer than finding out. */
const mostCompared = 8;

let last = { vault: 0, schema: 0, tree: vaultTree.peek(), value: 0 };

/**
 * Goes up with every change of the vault, except when a note that was open on this page has got other words only. What
 * follows it in place of `vaultRevision` isn't asked again at each pause in writing.
 */
export const propertiesRevision: ReadonlySignal<number> = computed(() => {
  const now = { vault: vaultRevision.value, schema: schemaRevision.value, tree: vaultTree.value };
  const [changed, saved] = [vaultRevisionChanges.since(last.vault), schemaChanges.since(last.schema)];
  const notes = changed && saved ? [...new Set([...changed, ...saved])] : null;
  const isNews = notes === null || notes.length > mostCompared;
  if (isNews) known.clear();
  const others = isNews ? [] : notes.filter((path) => !hasSameProperties(path));
  const isSame = !isNews && others.length === 0 && now.tree === last.tree;
  last = { ...now, value: isSame ? last.value : last.value + 1 };
  return last.value;
});

/** Takes notice of what a note says now. False for one that nobody has looked at before. */
function hasSameProperties(path: string): boolean {
  const before = known.get(path);
  if (before === undefined) return false;
  const meta = currentNoteMeta(path);
  const after = meta && propertiesText(meta);
  if (after === null) known.delete(path);
  else known.set(path, after);
  return after === before;
}

function propertiesText({ title, fm_ok, frontmatter, tags }: NoteMeta): string {
  return JSON.stringify([title, fm_ok, frontmatter, tags]);
}

/** Has `propertiesRevision` tell edits of a note's words from others, from now on. */
export function followProperties(path: string): void {
  propertiesRevision.peek();
  const meta = untracked(() => currentNoteMeta(path));
  if (meta) known.set(path, propertiesText(meta));
}

/** Whether a note is known to say of itself what it said when `propertiesRevision` went up last. */
export function hasKnownProperties(path: string): boolean {
  return known.has(path);
}
