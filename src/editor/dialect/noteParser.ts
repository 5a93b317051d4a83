import { GFM, parser } from '@lezer/markdown';
import { readBlankLines } from './blankLines';
import { markdownDialect } from './markdownDialect';

/** Parses notes outside the editor, into the same tree that the editor has. */
export const noteParser = readBlankLines(parser.configure([GFM, markdownDialect]));

/** A node of a note's tree. */
export type SyntaxNode = ReturnType<typeof noteParser.parse>['topNode'];
