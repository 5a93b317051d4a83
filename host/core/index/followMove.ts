import { baseName, dirName } from '../../../src/shared/pathParts';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { isRelativeLink, linkParts, stripFragment, withTargets } from '../../../src/shared/text/linkText';
import { withPropertyTexts } from '../properties/rewriteProperties';
import type { Vault } from '../vault';
import { withCardValues } from './boardCards';
import { linkKey } from './linkTargets';
import { relativeAddress, withAddresses } from './markdownAddresses';
import { type IndexedFile, isNote, isShown, type NoteIndex } from './noteIndex';
import { readNoteText } from './noteText';

/**
 * Lets links follow a file or folder that moves. Called before the move, while it can still be told what each link
 * means; the answer is called once the files are at their new place. Then every link means the same file as before,
 * also one that the moved file's new name would have drawn to itself. It gives the new texts of links by the old ones.
 */
export function followMove(
  index: NoteIndex,
  vault: Vault,
  from: string,
  to: string,
): () => ReadonlyMap<string, string> {
  // Folders have "/" at their end.
  const moved = new Map<string, string>();
  for (const [path, { folder }] of vault.all(from)) {
    const end = folder ? '/' : '';
    moved.set(path + end, to + path.slice(from.length) + end);
  }
  if (!isShown(to) || !isShown(from)) return () => new Map();

  const keys = new Set([...moved].flat().map(linkKey));
  const files = new Set(index.mayLinkTo(keys));
  // Whatever moves to another folder takes along links that were read from the old one.
  for (const path of moved.keys()) {
    const file = index.file(path);
    if (file) files.add(file);
  }
  // A card may spell the path in another way: an "ä" has two forms.
  const named = new Map(
    [...moved].flatMap(([path, now]) => {
      if (path.endsWith('/')) return [];
      const others = [path.normalize('NFC'), path.normalize('NFD')].filter((other) => !vault.entry(other));
      return [path, ...others].map((name) => [name, now] as const);
    }),
  );
  const links = [...files].map((file) => {
    const { path } = file.meta;
    // Elsewhere a move changes only what bears a moved name.
    const mayChange = (name: string) => moved.has(path) || keys.has(linkKey(name));
    return {
      file,
      meant: meaningsOf(index, path, linkNames(file).filter(mayChange)),
      addressed: meaningsOf(index, path, file.facts.addressed.filter(mayChange)).filter(
        // An address is a path: where it leads to nothing, one of several files with its name would be a guess.
        ({ target, isBeside }) => isBeside || index.named(baseName(target)).length < 2,
      ),
    };
  });

  return () => {
    const allRenamed = new Map<string, string>();
    for (const { file, meant, addressed } of links) {
      const path = moved.get(file.meta.path) ?? file.meta.path;
      const renamed = new Map<string, string>();
      for (const { name, target } of meant) {
        const now = moved.get(target) ?? target;
        if (placeOf(index, name, path) === now) continue;
        const text = newName(index, { old: name, from: path, to: now });
        if (isLinkable(text)) for (const texts of [renamed, allRenamed]) texts.set(name, text);
      }
      const addresses = new Map<string, string>();
      for (const { name, target, isBeside } of addressed) {
        const now = moved.get(target) ?? target;
        // Other programs know it by its path only.
        const found = isBeside ? index.beside(name, path) : placeOf(index, name, path);
        if (found !== now) addresses.set(name, relativeAddress(dirName(path), now));
      }
      if (renamed.size > 0 || addresses.size > 0 || file.facts.paths.some((name) => named.has(name)))
        rewrite(vault, path, { renamed, addresses, moved: named });
    }
    return allRenamed;
  };
}

interface Meaning {
  /** What the link says. */
  readonly name: string;
  readonly target: string;
  /** It names the target from the folder of its note. */
  readonly isBeside: boolean;
}

/** What links in a note lead to. */
function meaningsOf(index: NoteIndex, path: string, names: readonly string[]): readonly Meaning[] {
  return [...new Set(names)].flatMap((name) => {
    const target = placeOf(index, name, path);
    return target === null ? [] : [{ name, target, isBeside: index.beside(name, path) === target }];
  });
}

/** The file that a link leads to, or else a folder: an address may name one, and a link with "/" at its end. */
function placeOf(index: NoteIndex, name: string, from: string): string | null {
  const file = index.find(name, from);
  if (file !== null || !(isRelativeLink(name) || name.endsWith('/'))) return file;
  return index.beside(name, from) ?? index.beside(name, '');
}

interface Change {
  /** Links by what stands before their "#". */
  readonly renamed: ReadonlyMap<string, string>;
  /** New addresses of Markdown links, by the names of the files that they lead to. */
  readonly addresses: ReadonlyMap<string, string>;
  /** Files by their old paths. */
  readonly moved: ReadonlyMap<string, string>;
}

function linkNames({ meta }: IndexedFile): string[] {
  return meta.links.map(({ target }) => stripFragment(target));
}

/** Some file names can't stand in a link. */
function isLinkable(path: string): boolean {
  return !/[[\]|#\n]/.test(path);
}

interface RenamedLink {
  readonly old: string;
  /** The note that holds the link. */
  readonly from: string;
  /** The file that it leads to. */
  readonly to: string;
}

/** A name stays a name while that is enough. */
function newName(index: NoteIndex, { old, from, to }: RenamedLink): string {
  const written = old.toLowerCase().endsWith('.md') ? to : to.replace(/\.md$/i, '');
  const name = baseName(written);
  // A folder may have signs in its name that mean something else in a link: then the name alone may do.
  const texts = old.includes('/') ? [written, to, name] : [name, written, to];
  return texts.find((text) => isLinkable(text) && index.find(text, from) === to) ?? written;
}

function rewrite(vault: Vault, path: string, change: Change): void {
  const file = vault.snapshot(path);
  if (!file?.bytes) return;
  const text = vault.decode(path, file.bytes);
  const next = isNote(path) ? changedNote(text, change) : changedBoard(text, change);
  if (next !== text) vault.write(path, next, file.hash);
}

function changedNote(text: string, change: Change): string {
  const block = findFrontmatter(text);
  const rest = withAddresses(changedLinks(text, change), change.addresses).slice(block?.to ?? 0);
  if (!block) return rest;
  const yaml = withPropertyTexts(block.yaml, (value) => {
    return change.moved.get(value) ?? withTargets(value, (target) => changedTarget(target, change));
  });
  return text.slice(0, block.from) + yaml + rest;
}

function changedBoard(json: string, change: Change): string {
  return withCardValues(json, ({ part, value }) => {
    if (part !== 'text') return change.moved.get(value) ?? value;
    return withAddresses(changedLinks(value, change), change.addresses);
  });
}

function changedLinks(text: string, change: Change): string {
  return readNoteText(text).links.reduceRight((result, { target, from, to }) => {
    return result.slice(0, from) + changedTarget(target, change) + result.slice(to);
  }, text);
}

function changedTarget(target: string, { renamed }: Change): string {
  const { file } = linkParts(target);
  const name = renamed.get(file.trim());
  return name === undefined ? target : name + target.slice(file.length);
}
