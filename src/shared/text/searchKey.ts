/**
 * A name or text as searches and links compare it: without regard to capitals, and with one spelling for letters with
 * accents, which have two. Some disks and sync tools change one into the other.
 */
export function searchKey(text: string): string {
  return text.toLowerCase().normalize('NFC');
}

/** As `searchKey`, for what is typed to find something: with one letter for the four kinds of "i" in Turkish. */
export function foundKey(text: string): string {
  return searchKey(text).replace(/i\u0307|ı/g, 'i');
}

/** Latin, Greek, Cyrillic, Hebrew and Arabic marks. Those of other scripts are letters: without them "दिल" is "दाल". */
const accents = /[\u0300-\u036f\u0591-\u05bd\u0610-\u061a\u064b-\u065f\u0670]/g;

/**
 * A text to search in as people type who leave out accents: without them, in lower case, line breaks where they were.
 */
export function looseSearchKey(text: string): string {
  return foundKey(text.normalize('NFD').replace(accents, ''));
}
