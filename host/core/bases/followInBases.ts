import type { FilterLeaf, FilterOp } from '../../../src/bridge/records/bases';
import { errorText } from '../../../src/shared/errorText';
import { memoize } from '../../../src/shared/memoize';
import { isAtOrUnder, movedPath } from '../../../src/shared/pathParts';
import { sameItems } from '../../../src/shared/sameItems';
import { stripFragment, withTargets } from '../../../src/shared/text/linkText';
import { entryKind } from '../entryKind';
import { isShown, type NoteIndex } from '../index/noteIndex';
import type { Vault } from '../vault';
import { isLink, itemsOf, sameValue } from './cellValues';
import { contains } from './expressions/functions';
import { unquoted } from './expressions/parseExpression';
import { readLeaf, writeLeaf } from './expressions/plainForms';
import { Scope } from './expressions/Scope';
import { rewriteYaml } from './file/rewriteYaml';
import { type Data, isDataList, isDataMap, mapOf } from './file/yamlData';
import { fileRows } from './fileRows';

/** A condition on a folder, up to the quoted name. */
const namedFolder = /(\binFolder\(\s*|\bfile\.folder\s*[!=]=\s*)("(?:[^"\\]|\\.)*")/g;

/** A condition on links to a note, up to its quoted name. */
const namedLink = /(\bfile\.hasLink\(\s*)("(?:[^"\\]|\\.)*")/g;

/** The others ask for a part of a text, where "Budget" finds "Budget 2025", too. */
const wholeValueOps: ReadonlySet<FilterOp> = new Set(['eq', 'ne', 'anyOf', 'noneOf']);

/** Lets the filters of saved views follow a folder that has moved: else they would all be empty. */
export function followFolder(vault: Vault, from: string, to: string): void {
  if (!isShown(from) || !isShown(to)) return;
  const movedName = (quoted: string) => {
    const [, start = '', folder = '', end = ''] = /^(\/*)(.*?)(\/*)$/s.exec(unquoted(quoted)) ?? [];
    return isAtOrUnder(folder, from) ? JSON.stringify(start + movedPath(folder, from, to) + end) : quoted;
  };
  rewriteBases(vault, (text) => text.replace(namedFolder, (_, head, name) => head + movedName(name)));
}

/**
 * Lets conditions such as `note.project == "Plan"` follow links that say something else now: `renamed` has their new texts
 * by the old ones. A condition stays as it is while some note still says the old name there.
 */
export function followLinks(vault: Vault, index: NoteIndex, renamed: ReadonlyMap<string, string>): void {
  if (renamed.size === 0) return;
  const scope = new Scope(index, new Map(), null);
  const valuesOf = memoize((property: string) => fileRows(vault, index).all.map(scope.column(property)));
  const nameNow = ({ property, op }: FilterLeaf, name: string) => {
    const now = renamed.get(name);
    if (now === undefined) return withTargets(name, (target) => renamed.get(target) ?? target);
    const isWhole = wholeValueOps.has(op);
    // Asked for as a whole, the name of a file means the file.
    const values = valuesOf(isWhole && /^file\.(?:base)?name$/.test(property) ? 'file.file' : property);
    const isLinked = values.flatMap(itemsOf).some((value) => isLink(value) && sameValue(value, now));
    return isLinked && !values.some((value) => contains(isWhole ? itemsOf(value) : value, name)) ? now : name;
  };
  const linkNow = (quoted: string) => {
    const name = unquoted(quoted);
    const now = index.find(stripFragment(name)) === null ? renamed.get(name) : undefined;
    return now === undefined ? quoted : JSON.stringify(now);
  };
  rewriteBases(vault, (source) => {
    const text = source.replace(namedLink, (_, head, name) => head + linkNow(name));
    const leaf = readLeaf(text);
    if (!leaf || leaf.property.startsWith('formula.')) return text;
    const values = leaf.values.map((name) => nameNow(leaf, name));
    return sameItems(values, leaf.values) ? text : writeLeaf({ ...leaf, values });
  });
}

function rewriteBases(vault: Vault, changed: (text: string) => string): void {
  const moved = (data: Data): Data => {
    if (typeof data === 'string') return changed(data);
    if (isDataList(data)) return data.map(moved);
    return isDataMap(data) ? new Map([...data].map(([key, value]) => [key, moved(value)])) : data;
  };
  const rewritten = (path: string, bytes: Uint8Array) => {
    try {
      const text = vault.decode(path, bytes);
      const next = rewriteYaml(text, (base) => mapOf(moved(base)));
      return next === text ? null : next;
    } catch (error) {
      // A base that can't be read shows nothing anyway.
      console.warn(errorText(error));
      return null;
    }
  };
  const bases = [...vault.all()].filter(([path]) => isShown(path) && /^(?:base|table)$/.test(entryKind(path)));
  for (const [path] of bases) {
    const file = vault.snapshot(path);
    const next = file?.bytes ? rewritten(path, file.bytes) : null;
    if (file && next !== null) vault.write(path, next, file.hash);
  }
}
