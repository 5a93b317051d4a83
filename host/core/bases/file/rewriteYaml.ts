import { CST, isMap, isNode, isScalar, isSeq, Lexer, stringify, type YAMLMap, type YAMLSeq } from 'yaml';
import { failure } from '../../failures';
import { type Data, type DataMap, isDataList, isDataMap, listOf, mapOf, readYaml, sameData } from './yamlData';

/** A key with its value, or an item of a list (no key). */
interface Entry {
  readonly key: string | null;
  readonly data: Data;
}

/** An entry as it stands in the text: from its key or dash to the end of its last line. */
interface WrittenEntry extends Entry {
  readonly node: unknown;
  readonly start: number;
  readonly end: number;
  /** Line break, comments and indent between the entry before and this one. */
  readonly lead: string;
}

const style = { lineWidth: 0, blockQuote: false, aliasDuplicateObjects: false, flowCollectionPadding: false } as const;

/**
 * The text changed to hold other data, by the smallest cuts: whatever stays the same keeps its spelling, and comments
 * stay. Fails rather than give a text that reads as anything else, as where an alias repeats what is changed.
 */
export function rewriteYaml(source: string, change: (data: DataMap) => DataMap): string {
  const mark = source.startsWith('\ufeff') ? '\ufeff' : '';
  const text = source.slice(mark.length);
  const { document, data } = readYaml(text);
  const wanted = change(data);
  if (sameData(data, wanted)) return source;
  const next = new Rewriter(text).root(document.contents, data, wanted);
  if (!readsAs(next, wanted))
    throw failure('This change would touch other parts of the base. Edit its source instead.');
  return mark + next;
}

function readsAs(text: string, wanted: DataMap): boolean {
  try {
    return sameData(readYaml(text).data, wanted);
  } catch {
    return false;
  }
}

class Rewriter {
  private readonly lineBreak: string;

  constructor(private readonly text: string) {
    this.lineBreak = text.includes('\r\n') ? '\r\n' : '\n';
  }

  root(node: unknown, data: DataMap, wanted: DataMap): string {
    const written = isBlock(node) ? this.writtenEntries(node, data) : [];
    const [first, last] = [written[0], written.at(-1)];
    if (!first || !last) return [...commentsIn(this.text), ...linesOf(wanted), ''].join(this.lineBreak);
    return this.text.slice(0, first.start) + this.entries(written, wanted) + this.text.slice(last.end);
  }

  private writtenEntries(node: YAMLMap | YAMLSeq, data: Data): WrittenEntry[] {
    let before: number | null = null;
    const places = placesIn(node);
    return entriesOf(data).map((entry, index) => {
      const { start = 0, value } = places[index] ?? {};
      const end = this.lineEnd(Math.max(start, this.contentEnd(value)));
      const lead = before === null ? this.newLine(start) : this.text.slice(before, start);
      before = end;
      return { ...entry, node: value, start, end, lead };
    });
  }

  /** The text of a collection, from where its first entry begins. */
  private entries(written: readonly WrittenEntry[], wanted: Data): string {
    const newLine = this.newLine(written[0]?.start ?? 0);
    const entries = entriesOf(wanted);
    const origins = originsOf(written, entries);
    const texts = entries.map((entry, index) => {
      const origin = origins[index];
      return origin ? origin.lead + this.entry(origin, entry.data) : newLine + entryLines(entry).join(newLine);
    });
    const orphans = written.filter((entry) => !origins.includes(entry)).flatMap(({ lead }) => commentsIn(lead));
    return [...texts, ...orphans.map((comment) => newLine + comment)].join('').trimStart();
  }

  private entry({ key, data, node, start, end }: WrittenEntry, wanted: Data): string {
    const text = this.text.slice(start, end);
    if (sameData(data, wanted)) return text;
    if (isBlock(node) && entriesOf(wanted).length > 0 && isMap(node) === isDataMap(wanted)) {
      const written = this.writtenEntries(node, data);
      return this.text.slice(start, written[0]?.start) + this.entries(written, wanted);
    }
    const [from = 0, to = 0] = isNode(node) && !isBlock(node) ? (node.range ?? []) : [];
    const isInLine = from < to && !this.text.slice(from, to).includes('\n');
    if (isInLine && (typeof wanted !== 'object' || entriesOf(data).length > 0)) {
      const inLine = stringify(wanted, { ...style, collectionStyle: 'flow' }).trimEnd();
      if (!inLine.includes('\n')) return this.text.slice(start, from) + inLine + this.text.slice(to, end);
    }
    return [...commentsIn(text), ...entryLines({ key, data: wanted })].join(this.newLine(start));
  }

  /** Behind the last character of a value, without the comments and empty lines that follow it. */
  private contentEnd(node: unknown): number {
    if (isBlock(node)) {
      const { start = 0, value } = placesIn(node).at(-1) ?? {};
      return Math.max(start, this.contentEnd(value));
    }
    const [from = 0, to = 0] = isNode(node) ? (node.range ?? []) : [];
    return from === to ? 0 : from + this.text.slice(from, to).trimEnd().length;
  }

  private lineEnd(position: number): number {
    const rest = this.text.slice(position).search(/\r?\n/);
    return rest < 0 ? this.text.length : position + rest;
  }

  /** A line break, and the indent that leads to the column of a position. */
  private newLine(position: number): string {
    const column = position - (this.text.slice(0, position).lastIndexOf('\n') + 1);
    return this.lineBreak + ' '.repeat(column);
  }
}

function isBlock(node: unknown): node is YAMLMap | YAMLSeq {
  return (isMap(node) || isSeq(node)) && !node.flow;
}

/** Where each key or dash stands, with the value that follows it. */
function placesIn(node: YAMLMap | YAMLSeq): { readonly start: number; readonly value: unknown }[] {
  if (isMap(node))
    return node.items.map(({ key, value }) => ({ start: (isScalar(key) && key.range?.[0]) || 0, value }));
  const tokens = node.srcToken?.type === 'block-seq' ? node.srcToken.items.flatMap(({ start }) => start) : [];
  const dashes = tokens.filter(({ type }) => type === 'seq-item-ind');
  return node.items.map((value, index) => ({ start: dashes[index]?.offset ?? 0, value }));
}

function entriesOf(data: Data): Entry[] {
  if (isDataList(data)) return listOf(data).map((item) => ({ key: null, data: item }));
  return Array.from(mapOf(data), ([key, value]) => ({ key, data: value }));
}

/** For each entry the written one that it continues: by key, or in a list the same item, else one that is left over. */
function originsOf(written: readonly WrittenEntry[], entries: readonly Entry[]): (WrittenEntry | undefined)[] {
  const free = new Set(written);
  const origins: (WrittenEntry | undefined)[] = [];
  const rules: readonly ((old: WrittenEntry, entry: Entry, index: number) => boolean)[] = [
    (old, entry, index) => old === written[index] && sameData(old.data, entry.data),
    (old, entry) => sameData(old.data, entry.data),
    () => true,
  ];
  for (const fits of rules) {
    entries.forEach((entry, index) => {
      const origin = origins[index] ?? [...free].find((old) => old.key === entry.key && fits(old, entry, index));
      origins[index] = origin;
      if (origin) free.delete(origin);
    });
  }
  return origins;
}

function entryLines({ key, data }: Entry): string[] {
  return linesOf(key === null ? [data] : new Map([[key, data]]));
}

function linesOf(data: Data): string[] {
  return stringify(data, style).slice(0, -1).split('\n');
}

function commentsIn(text: string): string[] {
  const tokens = [...new Lexer().lex(text)];
  return tokens.filter((token, index) => token.startsWith('#') && tokens[index - 1] !== CST.SCALAR);
}
