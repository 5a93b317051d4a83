import { errorText } from '../../../src/shared/errorText';
import { baseName } from '../../../src/shared/pathParts';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { withPropertyTexts } from '../properties/rewriteProperties';
import type { Vault } from '../vault';
import { withCardValues } from './boardCards';
import { linkKey } from './linkTargets';
import { type IndexedFile, isNote, isShown, type NoteIndex } from './noteIndex';
import { readNoteText } from './noteText';
import { linkName, withTargets } from './wikilinks';

/**
 * Lets links follow a file or folder that moves. Called before the move, while it can still be told what each link
 * means; the answer is called once the files are at their new place. Then every link means the same file as before,
 * also one that the moved file's new name would have drawn to itself.
 */
export function followMove(index: NoteIndex, vault: Vault, from: string, to: string): () => void {
  const moved = new Map<string, string>();
  for (const [path, { folder }] of vault.all(from)) if (!folder) moved.set(path, to + path.slice(from.length));
  if (!isShown(to) || !isShown(from)) return () => {};

  const keys = new Set([...moved].flat().map(linkKey));
  const files = index.mayLinkTo(keys);
  const meanings = new Map<string, string | null>();
  for (const name of files.flatMap(linkNames)) if (keys.has(linkKey(name))) meanings.set(name, index.find(name));

  return () => {
    const renamed = new Map<string, string>();
    for (const [name, file] of meanings) {
      const now = file && (moved.get(file) ?? file);
      if (now && isLinkable(now) && index.find(name) !== now) renamed.set(name, newName(index, name, now));
    }
    const change: Change = { renamed, moved };
    for (const file of files) {
      const isConcerned =
        linkNames(file).some((name) => renamed.has(name)) || file.facts.paths.some((path) => moved.has(path));
      if (isConcerned) rewrite(vault, moved.get(file.meta.path) ?? file.meta.path, change);
    }
  };
}

interface Change {
  /** Links by what stands before their "#". */
  readonly renamed: ReadonlyMap<string, string>;
  /** Files by their old paths. */
  readonly moved: ReadonlyMap<string, string>;
}

function linkNames({ meta }: IndexedFile): string[] {
  return meta.links.map(({ target }) => linkName(target));
}

/** Some file names can't stand in a link. */
function isLinkable(path: string): boolean {
  return !/[[\]|#\n]/.test(path);
}

/** The shortest text of the same kind as the old one: a name stays a name while that is enough. */
function newName(index: NoteIndex, old: string, path: string): string {
  const written = old.toLowerCase().endsWith('.md') ? path : path.replace(/\.md$/i, '');
  const name = baseName(written);
  return !old.includes('/') && index.find(name) === path ? name : written;
}

function rewrite(vault: Vault, path: string, change: Change): void {
  try {
    const file = vault.snapshot(path);
    if (!file?.bytes) return;
    const text = vault.decode(path, file.bytes);
    const next = isNote(path) ? changedNote(text, change) : changedBoard(text, change);
    if (next !== text) vault.write(path, next, file.hash);
  } catch (error) {
    // The move is done: a note that can't be written must not make it look failed.
    console.warn(errorText(error));
  }
}

function changedNote(text: string, change: Change): string {
  const block = findFrontmatter(text);
  const rest = changedLinks(text, change).slice(block?.to ?? 0);
  if (!block) return rest;
  const yaml = withPropertyTexts(block.yaml, (value) => {
    return change.moved.get(value) ?? withTargets(value, (target) => changedTarget(target, change));
  });
  return text.slice(0, block.from) + yaml + rest;
}

function changedBoard(json: string, change: Change): string {
  return withCardValues(json, ({ part, value }) => {
    return part === 'text' ? changedLinks(value, change) : (change.moved.get(value) ?? value);
  });
}

function changedLinks(text: string, change: Change): string {
  return readNoteText(text).links.reduceRight((result, { target, from, to }) => {
    return result.slice(0, from) + changedTarget(target, change) + result.slice(to);
  }, text);
}

function changedTarget(target: string, { renamed }: Change): string {
  const name = renamed.get(linkName(target));
  return name === undefined ? target : name + target.slice(target.split('#', 1)[0]?.length);
}
