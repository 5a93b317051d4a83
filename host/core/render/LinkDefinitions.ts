import { linkDestination, withoutAngleBrackets } from '../../../src/editor/dialect/linkDestination';
import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';
import { repeatedAddressLimit } from '../../../src/shared/fileLimits';
import { withoutEscapes } from './markdownEscapes';
import { labelKey, type ParsedNote } from './parseNote';

/** Where a link leads. Entities in it are as they are written. */
export interface Destination {
  readonly address: string;
  readonly title: string;
}

/** "[label]: address" anywhere in a note; of several for one label the first. */
export class LinkDefinitions {
  private readonly found = new Map<string, Destination>();
  private left: number;

  constructor({ text, root }: ParsedNote) {
    this.left = repeatedAddressLimit + text.length;
    if (!text.includes(']:')) return;
    root.cursor().iterate((place) => {
      const { name, type } = place;
      if (name !== 'LinkReference') return type.is('BlockContext') || type.isTop || type.isAnonymous;
      const { firstChild: label } = place.node;
      const key = label && labelKey(text.slice(label.from + 1, label.to - 1));
      if (key && !this.found.has(key)) this.found.set(key, readDestination(place.node, text));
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

/** The address and the title of a link, a picture or a definition. */
export function readDestination(link: SyntaxNode, text: string): Destination {
  const url = linkDestination(link);
  const title = link.getChild('LinkTitle');
  return {
    address: url ? withoutEscapes(withoutAngleBrackets(text.slice(url.from, url.to))) : '',
    title: title ? withoutEscapes(text.slice(title.from + 1, title.to - 1)) : '',
  };
}
