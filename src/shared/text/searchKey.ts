/**
 * A name or text as searches and links compare it: without regard to capitals, and with one spelling for letters with
 * accents, which have two. Some disks and sync tools change one into the other.
 */
export function searchKey(text: string): string {
  return text.toLowerCase().normalize('NFC');
}

/**
 * A text to search in as people type who leave out accents: without them, in lower case, line breaks where they were.
 */
export function looseSearchKey(text: string): string {
  return text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
}
