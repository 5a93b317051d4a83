import { splitExtension } from '../../../src/shared/pathParts';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { searchKey } from '../../../src/shared/text/searchKey';
import { plainLineText } from '../../../src/shared/text/taskLine';
import type { HostContext } from '../hostContext';
import type { IndexedFile } from '../index/noteIndex';
import { allTexts } from '../properties/propertyValues';

/** What our own app asks of this host, beyond the contract with the page. */
export interface AppCalls {
  /**
   * The first `most` notes with all words of the query in their text, or with a tag: "#garden", "tag:garden". Those whose
   * path has the words stand in the app's list already.
   */
  'app.searchNotes'(query: string, most: number): FoundNotes;
}

export interface FoundNotes {
  readonly notes: readonly FoundNote[];
  /** How many there are in all. */
  readonly total: number;
}

export interface FoundNote {
  readonly path: string;
  /** What answers to the query, with a few words before it: a line, or a property's value. "" where neither does. */
  readonly line: string;
  /** Where that line begins in the note's text, in UTF-16 units. */
  readonly position: number;
}

const longestLine = 300;
/** How much of a line stands before the words that are looked for: a phone's row has room for about 40 characters. */
const leadLength = 20;

/** The part of a line that a row should show. */
function excerpt(line: string, words: string): string {
  const plain = plainLineText(line);
  const at = placeInText(plain, searchKey(plain).indexOf(words));
  if (at <= leadLength) return plain.slice(0, longestLine);
  const start = at - leadLength;
  const from = start + plain.slice(start, at).indexOf(' ') + 1;
  return `…${plain.slice(from, from + longestLine)}`;
}

/** Which place in a text a place in its search key stands for. */
function placeInText(text: string, keyPlace: number): number {
  let [low, high] = [0, text.length];
  while (low < high) {
    const middle = Math.ceil((low + high) / 2);
    if (searchKey(text.slice(0, middle)).length <= keyPlace) low = middle;
    else high = middle - 1;
  }
  return low;
}

/** The words of a query. Those in quotes belong together. */
function wordsIn(query: string): readonly string[] {
  return [...query.matchAll(/["“”„]([^"“”„]+)["“”]|[^\s"“”„]+/g)].map(([word, phrase]) => phrase?.trim() || word);
}

export function searchMethods({ vault, index }: HostContext) {
  /** A file that changes gets another entry in the index, and so is read again. */
  const keys = new WeakMap<IndexedFile, string>();
  const keyOf = (note: IndexedFile) => {
    const key = keys.get(note) ?? searchKey(textOf(note));
    keys.set(note, key);
    return key;
  };
  const textOf = ({ meta }: IndexedFile) => {
    try {
      return vault.text(meta.path);
    } catch {
      // It is no text, or has just gone.
      return '';
    }
  };
  const found = (note: IndexedFile, words: string): FoundNote => {
    const key = keyOf(note);
    const inBody = key.indexOf(words, findFrontmatter(key)?.end);
    const at = inBody < 0 ? key.indexOf(words) : inBody;
    // A tag may stand among the properties only.
    if (at < 0) return { path: note.meta.path, line: '', position: 0 };
    const lines = textOf(note).split('\n');
    const number = key.slice(0, at).split('\n').length - 1;
    const position = lines.slice(0, number).reduce((length, line) => length + line.length + 1, 0);
    const values = inBody < 0 ? Object.values(note.facts.frontmatter).flatMap(allTexts) : [];
    const line = values.find((value) => searchKey(value).includes(words)) ?? lines[number] ?? '';
    return { path: note.meta.path, line: excerpt(line, words), position };
  };

  return {
    'app.searchNotes'(query: string, most: number): FoundNotes {
      const listed = (notes: readonly (readonly [IndexedFile, string])[]) => ({
        notes: notes.slice(0, most).map(([note, text]) => found(note, text)),
        total: notes.length,
      });
      const wanted = searchKey(query.trim());
      const [, tag] = /^(?:#|tag:#?)(\S+)$/.exec(wanted) ?? [];
      if (tag) {
        const isIt = (other: string) => `${searchKey(other)}/`.startsWith(`${tag}/`);
        const tagged = index.notes().filter(({ meta }) => meta.tags.some(isIt));
        return listed(tagged.map((note) => [note, `#${tag}`]));
      }
      const words = wordsIn(wanted);
      if (words.length === 0) return listed([]);
      const isIn = (text: string) => words.every((word) => text.includes(word));
      const isNamed = ({ meta }: IndexedFile) => isIn(searchKey(splitExtension(meta.path).stem));
      const matching = index.notes().filter((note) => isIn(keyOf(note)) && !isNamed(note));
      const phrase = words.join(' ');
      const [together, apart] = [true, false].map((is) =>
        matching.filter((note) => keyOf(note).includes(phrase) === is),
      );
      const longest = words.reduce((best, word) => (word.length > best.length ? word : best));
      return listed([
        ...(together ?? []).map((note) => [note, phrase] as const),
        ...(apart ?? []).map((note) => [note, longest] as const),
      ]);
    },
  } satisfies AppCalls;
}
