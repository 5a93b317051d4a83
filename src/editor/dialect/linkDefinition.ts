import type { LeafBlock, LeafBlockParser, MarkdownConfig } from '@lezer/markdown';

/** A definition "[label]: address" that isn't finished by then is none. */
const maxLines = 20;

/**
 * @lezer/markdown 1.8.3 looks for the end of a definition through the whole paragraph, and reads all of it again in each
 * line: a long list of numbers in brackets that somebody pasted would hold up the app for minutes. This sets it a line
 * limit. Remove once Lezer reads such a paragraph in linear time.
 */
export const OrvuLinkDefinition: MarkdownConfig = {
  parseBlock: [
    {
      name: 'OrvuLinkDefinition',
      after: 'LinkReference',
      leaf(_, { content, parsers }) {
        // A footnote of one word is no address.
        if (content.startsWith('[^')) parsers.shift();
        const [definition] = parsers;
        return definition ? new LineLimit(definition) : null;
      },
    },
  ],
};

/** Takes Lezer's parser of definitions off a paragraph that has reached `maxLines`. */
class LineLimit implements LeafBlockParser {
  private lines = 1;

  constructor(private readonly definition: LeafBlockParser) {}

  nextLine(_cx: unknown, _line: unknown, leaf: LeafBlock): boolean {
    this.lines += 1;
    if (this.lines === maxLines) leaf.parsers = leaf.parsers.filter((parser) => parser !== this.definition);
    return false;
  }

  finish(): boolean {
    return false;
  }
}
