/*
 * Turns frontmatter values and file facts of a row into the cells a base works with. Targets
 * written in a note end in `linkTo`, which looks them up as seen from that note, so the row's path
 * travels along through `cellOf` and `textCell`. The fields under `file.` share one signature and
 * read the row directly. The two time fields also write to it, so a row must stay changeable.
 */
import type { BaseCell, LinkValue } from '../../../src/bridge/records/bases';
import type { FrontmatterValue } from '../../../src/bridge/records/vault';
import { localIsoTimestamp } from '../../../src/shared/dates/dateStamps';
import { baseName, dirName, fileStem, splitExtension } from '../../../src/shared/pathParts';
import { linkParts, stripFragment } from '../../../src/shared/text/linkText';
import { isNote, type NoteIndex } from '../index/noteIndex';
import { textOf } from './cellValues';
import type { FileRow } from './fileRows';

/**
 * Anchored at both ends, with no bracket or line break inside: "[[a|b]]" matches and gives "a|b",
 * while "[[a]] and [[b]]" stays text.
 */
const wholeWikilink = /^\[\[([^[\]\n]+)\]\]$/;

/** A link to what a target names in the note `from`, resolved where there is such a file. */
function linkTo(target: string, index: NoteIndex, from: string, display: string | null = null): LinkValue {
  const resolved = index.find(stripFragment(target), from);
  return { kind: 'link', target, ...(resolved !== null && { resolved }), ...(display ? { display } : {}) };
}

/** A text that is wholly a wikilink is a link. */
export function textCell(text: string, index: NoteIndex, from = ''): BaseCell {
  // The look at the first character spares most texts the pattern. Without a match `inner` is
  // empty, and an empty target returns the text unchanged.
  const [, inner = ''] = (text[0] === '[' && wholeWikilink.exec(text)) || [];
  const { target, label } = linkParts(inner);
  return target === '' ? text : linkTo(target, index, from, label);
}

/** The value of a frontmatter key, whatever its name: "constructor" may be one. */
export function propertyCell({ path, facts: { frontmatter } }: FileRow, key: string, index: NoteIndex): BaseCell {
  const value = frontmatter[key];
  // Values are tagged records, so the truth test drops a missing key but not a stored 0 or empty
  // text. The own-key test keeps out what a plain object inherits.
  return value && Object.hasOwn(frontmatter, key) ? cellOf(value, index, path) : null;
}

function cellOf(value: FrontmatterValue, index: NoteIndex, from: string): BaseCell {
  switch (value.t) {
    case 'text':
      return textCell(value.v, index, from);
    case 'null':
      return null;
    case 'list':
      return value.v.map((item) => cellOf(item, index, from));
    case 'object':
      // An object becomes a list with one text per key. Inner values are flattened by `textOf`, so
      // a link in there is no longer a link cell.
      return value.v.map(([key, inner]) => `${key}: ${textOf(cellOf(inner, index, from))}`);
    default:
      return value.v;
  }
}

/** A moment as local date-time, to the second. */
export function localDateTime(time: number): string {
  // Ten characters of date, one separator and eight of time make 19; fraction and offset fall
  // away.
  return localIsoTimestamp(new Date(time)).slice(0, 19);
}

/** Notes go by their name without extension. */
function shownName(path: string): string {
  return isNote(path) ? fileStem(path) : baseName(path);
}

function fileLink(path: string): LinkValue {
  return { kind: 'link', target: path, resolved: path, display: shownName(path) };
}

type FileField = (row: FileRow, index: NoteIndex) => BaseCell;

/** What may follow `file.`. */
export const fileFields: ReadonlyMap<string, FileField> = new Map(
  Object.entries<FileField>({
    file: ({ path }) => fileLink(path),
    link: ({ path }) => fileLink(path),
    name: ({ path }) => shownName(path),
    basename: ({ path }) => fileStem(path),
    fullname: ({ path }) => baseName(path),
    path: ({ path }) => path,
    folder: ({ path }) => dirName(path),
    ext: ({ path }) => splitExtension(baseName(path)).extension.slice(1),
    ctime(row) {
      // Formatted on first use and kept on the row, so sorting or filtering many times costs one
      // conversion. A row that outlived a change of its `stat` would keep the old text.
      row.created ??= localDateTime(row.stat.created);
      return row.created;
    },
    mtime(row) {
      row.changed ??= localDateTime(row.stat.changed);
      return row.changed;
    },
    size: ({ stat }) => stat.size,
    // A target without a file still gives a link, only without `resolved`. Backlinks need no
    // lookup, as the index gives them as paths.
    links: ({ path, facts }, index) => facts.links.map(({ target }) => linkTo(target, index, path)),
    backlinks: ({ path }, index) => index.backlinks(path).map(fileLink),
    embeds: ({ path, facts }, index) => facts.embeds.map((target) => linkTo(target, index, path)),
    tags: ({ facts }) => facts.tags,
  }),
);
