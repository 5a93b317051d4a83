import { folderIconWords } from './folderIconWords';
import { glyphMarkup, iconTags } from './iconCatalogue';
import { defaultIconFamily } from './iconFamilies';

/** Shorter words fit some glyph by chance. */
const variantMinLength = 3;
const tagMinLength = 4;
/** A glyph's later search words say little about it. */
const tagPositionLimit = 4;

const folderIconCache = new Map<string, string | null>();

/** The words of a folder's name in lower case, without its numbering: "01 - myRecipes" gives "my" and "recipes". */
export function folderNameTokens(name: string): string[] {
  return name
    .replace(/^\s*\d+(?:\s*[-_.)\]]+\s*|(?=[a-z]))/i, '')
    .replace(/([a-z0-9])([A-Z])/g, '$1 $2')
    .replace(/([A-Z])(?=[A-Z][a-z])/g, '$1 ')
    .toLowerCase()
    .split(/[^a-z0-9]+/)
    .filter((token) => /\D/.test(token));
}

/** The word, then what may be its singular or its plural. */
function wordForms(word: string): string[] {
  if (word.endsWith('ies')) return [word, `${word.slice(0, -3)}y`];
  if (word.endsWith('es')) return [word, word.slice(0, -2), word.slice(0, -1)];
  return [word, word.endsWith('s') ? word.slice(0, -1) : `${word}s`];
}

/** Which of the blank-separated words it is, from 0; -1 for none. */
function tagWordPosition(tags: string, word: string): number {
  return tags.includes(word) ? tags.split(' ').indexOf(word) : -1;
}

/** The key that has the word earliest among its first tags; of several, the shortest, then the first by its letters. */
export function closestKey(word: string, tagsByKey: Readonly<Record<string, string>>): string | null {
  const found: { key: string; position: number }[] = [];
  for (const key in tagsByKey) {
    const position = tagWordPosition(tagsByKey[key] ?? '', word);
    if (position >= 0 && position < tagPositionLimit) found.push({ key, position });
  }
  found.sort((a, b) => a.position - b.position || a.key.length - b.key.length || (a.key < b.key ? -1 : 1));
  return found[0]?.key ?? null;
}

/** Another picture of a folder would tell nothing. */
function isTelling(glyph: string): boolean {
  return !glyph.startsWith('folder');
}

function glyphNamed(token: string): string | undefined {
  if (token.length < variantMinLength) return undefined;
  return wordForms(token).find((form) => isTelling(form) && glyphMarkup(defaultIconFamily, form) !== undefined);
}

function glyphTagged(token: string): string | undefined {
  const glyph = token.length < tagMinLength ? null : closestKey(token, iconTags(defaultIconFamily));
  return glyph !== null && isTelling(glyph) ? glyph : undefined;
}

/** The surest first. The catalogue is read only for names that the table doesn't know. */
const guesses = [(token: string) => folderIconWords.get(token), glyphNamed, glyphTagged];

/** The glyph that the words of a name suggest. */
function iconForTokens(tokens: readonly string[]): string | null {
  const joined = folderIconWords.get(tokens.join(''));
  if (joined) return joined;
  for (const guess of guesses) {
    for (const token of tokens) {
      const glyph = guess(token);
      if (glyph) return glyph;
    }
  }
  return null;
}

/** A glyph guessed from a folder's name, or null. Each name is worked out once, whatever its case. */
export function folderIconFor(name: string): string | null {
  const key = name.toLowerCase();
  if (!folderIconCache.has(key)) folderIconCache.set(key, iconForTokens(folderNameTokens(name)));
  return folderIconCache.get(key) ?? null;
}
