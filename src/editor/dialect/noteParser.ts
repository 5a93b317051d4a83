import { styleTags, tags } from '@lezer/highlight';
import { GFM, type MarkdownConfig, parser } from '@lezer/markdown';
import { readBlankLines } from './blankLines';
import { OrvuByteOrderMark } from './byteOrderMark';
import { OrvuEmptyItem } from './emptyItem';
import { OrvuFrontmatter } from './frontmatterBlock';
import { OrvuBlockId, OrvuExclamation, OrvuHighlight, OrvuTag } from './inlineSyntax';
import { OrvuLinkDefinition } from './linkDefinition';
import { OrvuMath } from './math';
import { OrvuParserLimits } from './parserLimits';
import { OrvuWikilink } from './wikilinks';
import { OrvuWindowsTable } from './windowsTables';

const taskMarkerStyle: MarkdownConfig = { props: [styleTags({ TaskMarker: tags.atom })] };

/** What notes have beyond CommonMark with GFM: extensions for a Markdown parser that has these two already. */
const markdownDialect: MarkdownConfig[] = [
  OrvuByteOrderMark,
  OrvuFrontmatter,
  OrvuEmptyItem,
  OrvuLinkDefinition,
  OrvuWikilink,
  OrvuTag,
  OrvuHighlight,
  OrvuBlockId,
  OrvuExclamation,
  OrvuMath,
  OrvuWindowsTable,
  OrvuParserLimits,
  taskMarkerStyle,
];

/** Parses notes outside the editor, into the same tree that the editor has. */
export const noteParser = readBlankLines(parser.configure([GFM, markdownDialect]));

/** A node of a note's tree. */
export type SyntaxNode = ReturnType<typeof noteParser.parse>['topNode'];
