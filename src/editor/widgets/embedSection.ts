/** The part of a rendered note that an anchor names, "^block" or a heading. Null when the note has none. */
export function sliceEmbedSection(_root: Element, _anchor: string): readonly Element[] | null {
  return null;
}
