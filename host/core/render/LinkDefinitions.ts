import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';
import { withoutEscapes } from './markdownEscapes';
import { labelKey, type ParsedNote } from './parseNote';

/** Where a link leads. Entities in it are as they are written. */
export interface Destination {
  readonly address: string;
  readonly title: string;
}

/** What links to one long address may add to a page: pictures in notes of other programs can be megabytes of text. */
const mostRepeated = 100_000;

/** "[label]: address" anywhere in a note; of several for one label the first. */
export class LinkDefinitions {
  private readonly found = new Map<string, Destination>();
  private left: number;

  constructor({ text, root }: ParsedNote) {
    this.left = mostRepeated + text.length;
    if (!text.includes(']:')) return;
    root.cursor().iterate((place) => {
      const { name, type } = place;
      if (name !== 'LinkReference') return type.is('BlockContext') || type.isTop || type.isAnonymous;
      const { firstChild: label } = place.node;
      const key = label && labelKey(text.slice(label.from + 1, label.to - 1));
      if (key && !this.found.has(key)) this.found.set(key, destinationAfter(label, text));
      return false;
    });
  }

  find(label: string): Destination | null {
    const destination = this.found.get(labelKey(label));
    if (!destination) return null;
    this.left -= destination.address.length + destination.title.length;
    return this.left < 0 ? null : destination;
  }
}

/** The address and the title that follow a mark. */
export function destinationAfter(mark: SyntaxNode | null, text: string): Destination {
  let address = '';
  let title = '';
  for (let node = mark; node; node = node.nextSibling) {
    const source = text.slice(node.from, node.to);
    if (node.name === 'URL') address = withoutEscapes(source.replace(/^<|>$/g, ''));
    if (node.name === 'LinkTitle') title = withoutEscapes(source.slice(1, -1));
  }
  return { address, title };
}
