/** The ids that a fragment may name: addresses percent-encode what isn't ASCII, and ids may hold a "%" themselves. */
export function idsOfFragment(fragment: string): readonly string[] {
  if (!fragment) return [];
  try {
    return [fragment, decodeURIComponent(fragment)];
  } catch {
    return [fragment];
  }
}

/** Whether the page's address points at this element. */
export function isLinkedTo({ id }: Element): boolean {
  return idsOfFragment(location.hash.slice(1)).includes(id);
}

/** What the page's address points at, if that is the element or lies in it. */
export function linkedIn(element: Element): Element | undefined {
  return [element, ...element.querySelectorAll('[id]')].find(isLinkedTo);
}
