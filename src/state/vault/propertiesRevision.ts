import { computed, type ReadonlySignal, untracked } from '@preact/signals';
import type { NoteMeta } from '../../bridge/records/vault';
import { vaultTree } from '../../bridge/vaultTree';
import { BoundedCache } from '../../shared/boundedCache';
import { currentNoteMeta } from './currentNoteMeta';
import { changedNotesReader } from './revisions';

/** What the index said of notes when they were last looked at, but for their words. */
const known = new BoundedCache<string, string>(100);

const changedNotes = changedNotesReader();
let last = { tree: vaultTree.peek(), value: 0 };

/**
 * Goes up with every change of the vault, except when a note that was open on this page has got other words only. What
 * follows it in place of `vaultRevision` isn't asked again at each pause in writing.
 */
export const propertiesRevision: ReadonlySignal<number> = computed(() => {
  const notes = changedNotes();
  if (!notes) known.clear();
  const others = notes?.filter((path) => !hasSameProperties(path));
  const tree = vaultTree.value;
  const isSame = others?.length === 0 && tree === last.tree;
  last = { tree, value: isSame ? last.value : last.value + 1 };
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
