import { looseSearchKey } from '../../../src/shared/text/searchKey';
import type { HostContext } from '../hostContext';
import type { IndexedFile } from '../index/noteIndex';

/** What our own app asks of this host, beyond the contract with the page. */
export interface AppCalls {
  /** Notes with all words of the query in their text, or with a tag: "#garden", "tag:garden". */
  'app.searchNotes'(query: string): readonly FoundNote[];
}

export interface FoundNote {
  readonly path: string;
  /** The line that answers to the query; "" where no single one does. */
  readonly line: string;
  /** Where that line begins in the note's text, in UTF-16 units. */
  readonly position: number;
}

const mostFound = 60;

/** The words of a query. Those in quotes belong together. */
function wordsIn(query: string): readonly string[] {
  return [...query.matchAll(/["“”„]([^"“”„]+)["“”]|[^\s"“”„]+/g)].map(([word, phrase]) => phrase?.trim() || word);
}

export function searchMethods({ vault, index }: HostContext) {
  /** A file that changes gets another entry in the index, and so is read again. */
  const keys = new WeakMap<IndexedFile, string>();
  const keyOf = (note: IndexedFile) => {
    const key = keys.get(note) ?? looseSearchKey(textOf(note));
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
    const at = keyOf(note).indexOf(words);
    // A tag may stand among the properties only.
    if (at < 0) return { path: note.meta.path, line: '', position: 0 };
    const lines = textOf(note).split('\n');
    const number = keyOf(note).slice(0, at).split('\n').length - 1;
    const position = lines.slice(0, number).reduce((length, line) => length + line.length + 1, 0);
    return { path: note.meta.path, line: (lines[number] ?? '').trim().slice(0, 300), position };
  };

  return {
    'app.searchNotes'(query: string): readonly FoundNote[] {
      const wanted = looseSearchKey(query.trim());
      const [, tag] = /^(?:#|tag:#?)(\S+)$/.exec(wanted) ?? [];
      if (tag) {
        const isIt = (other: string) => `${looseSearchKey(other)}/`.startsWith(`${tag}/`);
        const tagged = index.notes().filter(({ meta }) => meta.tags.some(isIt));
        return tagged.slice(0, mostFound).map((note) => found(note, `#${tag}`));
      }
      const words = wordsIn(wanted);
      if (words.length === 0) return [];
      const phrase = words.join(' ');
      const matching = index.notes().filter((note) => words.every((word) => keyOf(note).includes(word)));
      const [together, apart] = [true, false].map((is) =>
        matching.filter((note) => keyOf(note).includes(phrase) === is),
      );
      const longest = words.reduce((best, word) => (word.length > best.length ? word : best));
      return [
        ...(together ?? []).map((note) => [note, phrase] as const),
        ...(apart ?? []).map((note) => [note, longest] as const),
      ]
        .slice(0, mostFound)
        .map(([note, text]) => found(note, text));
    },
  } satisfies AppCalls;
}
