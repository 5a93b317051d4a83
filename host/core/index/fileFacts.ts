import type { FrontmatterValue, NoteMeta } from '../../../src/bridge/records/vault';
import { headingSlug } from '../../../src/editor/dialect/headingSlug';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { wikilinksIn } from '../../../src/shared/text/linkText';
import { allTexts, isText, itemTexts } from '../properties/propertyValues';
import { readProperties } from '../properties/readProperties';
import { cardValues } from './boardCards';
import { type FileReading, headOf } from './fileBlocks';
import { addressedNames } from './markdownAddresses';
import { readNoteText, textOf } from './noteText';

/** What the index keeps of a file's content. */
export interface FileFacts extends Omit<NoteMeta, 'path' | 'hash' | 'mtime_ms' | 'ctime_ms'> {
  /** Those of the links that show what they lead to. */
  readonly embeds: readonly string[];
  /** What may be a file's path without being a link: the sound of a meeting, the file on a card. */
  readonly paths: readonly string[];
  /** The days that the text names, properties aside. */
  readonly days: readonly string[];
  /** The files that its Markdown links and pictures may name. */
  readonly addressed: readonly string[];
}

/** Of a file that says nothing about itself, such as a picture. */
export const noFacts: FileFacts = {
  title: null,
  fm_ok: true,
  frontmatter: {},
  tags: [],
  headings: [],
  blocks: [],
  links: [],
  tasks: { total: 0, done: 0 },
  embeds: [],
  paths: [],
  days: [],
  addressed: [],
};

/** What a note's properties and blocks say. */
export function noteFacts(reading: FileReading): FileFacts {
  const block = findFrontmatter(headOf(reading));
  const properties = block ? readProperties(block.yaml) : [];
  const frontmatter = Object.fromEntries(properties ?? []);
  const values = Object.values(frontmatter).flatMap(allTexts);
  const { headings, tags, links, blocks, tasks } = textOf(reading.blocks);
  return {
    title: titleOf(frontmatter.title),
    fm_ok: properties !== null,
    frontmatter,
    tags: unique([...tagsOf(frontmatter.tags), ...tags]),
    headings: headings.map(({ level, text, from }) => ({ level, text, slug: headingSlug(text), b_start: from })),
    blocks: blocks.map((id) => ({ id })),
    links: unique([...values.flatMap(wikilinksIn), ...links.map(({ target }) => target)]).map((target) => ({ target })),
    tasks: { total: tasks.length, done: tasks.filter(Boolean).length },
    embeds: unique(links.filter(({ embed }) => embed).map(({ target }) => target)),
    paths: values.filter((value) => /^[^[\n]+\.\w{1,8}$/.test(value)),
    days: unique(reading.blocks.flatMap(({ days }) => days)),
    addressed: unique(reading.blocks.flatMap(({ addressed }) => addressed)),
  };
}

/** A board has the links of its cards: the files they show, and those in their texts. */
export function boardFacts(json: string): FileFacts {
  const cards = cardValues(json);
  const targets = cards.flatMap(({ part, value }) => {
    if (part === 'background') return [];
    return part === 'file' ? [value] : readNoteText(value).links.map(({ target }) => target);
  });
  const paths = cards.filter(({ part }) => part !== 'text').map(({ value }) => value);
  const addressed = cards.flatMap(({ part, value }) => (part === 'text' ? addressedNames(value) : []));
  return { ...noFacts, links: unique(targets).map((target) => ({ target })), paths, addressed: unique(addressed) };
}

function titleOf(value: FrontmatterValue | undefined): string | null {
  return value && isText(value) && value.v.trim() !== '' ? value.v : null;
}

/** A list, or a text with commas or blanks between the tags. */
function tagsOf(value: FrontmatterValue | undefined): string[] {
  if (!value) return [];
  const texts = value.t === 'list' ? itemTexts(value) : itemTexts(value).flatMap((text) => text.split(/[\s,]+/));
  return texts.map((tag) => tag.trim().replace(/^#/, '')).filter((tag) => tag !== '');
}

function unique(texts: readonly string[]): string[] {
  return [...new Set(texts)];
}
