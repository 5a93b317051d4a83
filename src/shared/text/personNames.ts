type MaybeText = string | null | undefined;

/** One or two capitals for a person, from the name or else from the e-mail address; "?" when there is neither. */
export function initialsOf(name: MaybeText, email: MaybeText): string {
  const text = nameOrFallback(name, email?.split('@')[0] ?? '');
  const words = text.split(/[\s._+-]+/).filter((word) => word !== '');
  const first = words[0];
  const last = words.length > 1 ? words.at(-1) : undefined;
  return first === undefined ? '?' : `${firstCharacter(first)}${firstCharacter(last ?? '')}`.toUpperCase();
}

/** The trimmed name, or the fallback for a blank one. */
export function nameOrFallback(name: MaybeText, fallback: string): string {
  return name?.trim() || fallback;
}

function firstCharacter(word: string): string {
  return [...word][0] ?? '';
}
