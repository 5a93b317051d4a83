import type { SyntaxNode } from './noteParser';

/**
 * The `URL` node that a link, a picture or a definition leads to; null where it has none. An address in the label is a
 * `URL` child too, and leads nowhere: "[see https://a.example](https://b.example)".
 */
export function linkDestination(link: SyntaxNode): SyntaxNode | null {
  // Behind the label stand only the address, its title and their marks.
  for (let child = link.lastChild; child; child = child.prevSibling) {
    if (child.name === 'URL') return followsLabel(link, child) ? child : null;
  }
  return null;
}

function followsLabel(link: SyntaxNode, { from }: SyntaxNode): boolean {
  const labelEnd = link.name === 'LinkReference' ? link.firstChild : link.getChildren('LinkMark')[1];
  return labelEnd ? from >= labelEnd.to : false;
}

/** Whether a node is the destination of the link or picture that it stands in. */
export function isLinkDestination({ parent, from, name }: SyntaxNode): boolean {
  return (
    name === 'URL' && parent !== null && /^(?:Link|Image)$/.test(parent.name) && linkDestination(parent)?.from === from
  );
}

/** The address that the source of a destination stands for: "<a b.md>" is "a b.md". */
export function withoutAngleBrackets(source: string): string {
  return source.replace(/^<|>$/g, '');
}
