import { headingSlug } from '../dialect/headingSlug';

/** The part of a rendered note that an anchor names, "^block" or a heading. Null when the note has none. */
export function sliceEmbedSection(root: Element, anchor: string): readonly Element[] | null {
  const children = [...root.children];
  if (anchor.startsWith('^')) {
    const block = children.find(({ id }) => id === `block-${anchor.slice(1)}`);
    return block ? [block] : null;
  }
  const slug = headingSlug(anchor);
  const heading = children.find((child) => child.id === slug && headingLevel(child) <= 6);
  if (!heading) return null;
  const start = children.indexOf(heading);
  const length = children.slice(start + 1).findIndex((child) => headingLevel(child) <= headingLevel(heading));
  return children.slice(start, length < 0 ? undefined : start + 1 + length);
}

/** 1 for the highest; 7 for what is no heading. */
function headingLevel({ localName }: Element): number {
  return Number(/^h([1-6])$/.exec(localName)?.[1] ?? 7);
}
