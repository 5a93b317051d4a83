type MaybeText = string | null | undefined;

/** One or two capitals for a person, from the name or else from the e-mail address; "?" when there is neither. */
export function initialsOf(name: MaybeText, email: MaybeText): string {
  const text = nameOrFallback(name, email?.split('@')[0] ?? '');
  const words = text.split(/[\s._+-]+/).filter((word) => word !== '');
  const first = words[0];
  const last = words.length > 1 ? words.at(-1) : undefined;
  return first === undefined ? '?' : `${firstCharacter(first)}${firstCharacter(last ?? '')}`.toUpperCase();
}

/** The initials of a sender. Unlike `initialsOf` it splits at blanks only, skips emoji, and gives an address one letter. */
export function mailInitials(who: { readonly name?: string; readonly addr: string } | undefined): string {
  const words = (who?.name ?? '').split(/\s+/).filter((word) => /[\p{L}\p{N}]/u.test(word));
  const ends = words.filter((_, index) => index === 0 || index === words.length - 1);
  return (ends.map(firstCharacter).join('') || firstCharacter(who?.addr ?? '') || '?').toUpperCase();
}

/** The trimmed name, or the fallback for a blank one. */
export function nameOrFallback(name: MaybeText, fallback: string): string {
  return name?.trim() || fallback;
}

function firstCharacter(word: string): string {
  return [...word][0] ?? '';
}
