import type { MarkdownParser } from '@lezer/markdown';

type Input = Parameters<MarkdownParser['createParse']>[0];

const blankLine = /^[ \t]*\r$/;

/** A text line by line. Those that hold nothing but blanks and the "\r" of Windows files are read as blanks alone. */
class LinesOfText implements Input {
  readonly lineChunks = true;

  constructor(private readonly text: Input) {}

  get length(): number {
    return this.text.length;
  }

  chunk(from: number): string {
    const chunk = this.text.chunk(from);
    const end = this.text.lineChunks ? -1 : chunk.indexOf('\n');
    const line = end < 0 ? chunk : chunk.slice(0, Math.max(end, 1));
    return line.endsWith('\r') && blankLine.test(line) ? `${line.slice(0, -1)}\t` : line;
  }

  read(from: number, to: number): string {
    return this.text.read(from, to);
  }
}

/**
 * Has a parser know the blank lines of Windows files, which end an HTML block. @lezer/markdown 1.8.3 takes a line with
 * nothing but a "\r" for text there. Remove once markdownDialect.test.ts passes without it.
 */
export function readBlankLines(parser: MarkdownParser): MarkdownParser {
  const { createParse } = parser;
  parser.createParse = (input, fragments, ranges) =>
    createParse.call(parser, new LinesOfText(input), fragments, ranges);
  return parser;
}
