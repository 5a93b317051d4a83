/**
 * What two names or tags are the same by: without regard to capitals, and with one spelling for letters with accents, which
 * have two. Some disks and sync tools change one into the other.
 */
export function nameKey(text: string): string {
  return text.toLowerCase().normalize('NFC');
}

/** Latin, Greek, Cyrillic, Hebrew and Arabic marks. Those of other scripts are letters: without them "दिल" is "दाल". */
const accents = /[\u0300-\u036f\u0591-\u05bd\u0610-\u061a\u064b-\u065f\u0670]/g;

/**
 * A text, and what somebody types to find it, as every search compares them: as `nameKey`, without accents and with one
 * letter for both kinds of "i" in Turkish. Line breaks stay where they were.
 */
export function searchKey(text: string): string {
  return nameKey(text.normalize('NFD').replace(accents, '')).replaceAll('ı', 'i');
}
