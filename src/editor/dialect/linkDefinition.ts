import type { LeafBlock, LeafBlockParser, MarkdownConfig } from '@lezer/markdown';

/** A definition "[label]: address" that isn't finished by then is none. */
const mostLines = 20;

/**
 * The standard grammar looks for the end of a definition through the whole paragraph, and reads all of it again in each
 * line: a long list of numbers in brackets that somebody pasted would hold up the app for minutes. Here it gives up.
 */
export const OrvuLinkDefinition: MarkdownConfig = {
  parseBlock: [
    {
      name: 'OrvuLinkDefinition',
      after: 'LinkReference',
      leaf: (_, { parsers: [definition] }) => (definition ? new Patience(definition) : null),
    },
  ],
};

class Patience implements LeafBlockParser {
  private lines = 1;

  constructor(private readonly definition: LeafBlockParser) {}

  nextLine(_cx: unknown, _line: unknown, leaf: LeafBlock): boolean {
    this.lines += 1;
    if (this.lines === mostLines) leaf.parsers = leaf.parsers.filter((parser) => parser !== this.definition);
    return false;
  }

  finish(): boolean {
    return false;
  }
}
