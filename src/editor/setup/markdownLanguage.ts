import { commonmarkLanguage, pasteURLAsLink } from '@codemirror/lang-markdown';
import {
  indentNodeProp,
  Language,
  type LanguageDescription,
  LanguageSupport,
  languageDataProp,
  ParseContext,
} from '@codemirror/language';
import { Prec } from '@codemirror/state';
import { keymap } from '@codemirror/view';
import { parseCode } from '@lezer/markdown';
import { languageForFence } from '../code/codeLanguages';
import { readBlankLines } from '../dialect/blankLines';
import { noteParser } from '../dialect/noteParser';
import { closeFence } from '../input/closeFence';
import { backgroundParsing } from './backgroundParsing';
import { continueMarkup, keepMarks, stayInFence } from './continueMarkup';
import { deleteMarkup } from './deleteMarkup';
import { lineDirections } from './lineDirections';
import { moveItem } from './moveItem';
import { noteColours } from './noteColours';
import { overscan } from './overscan';
import { moveToCell, nextTableRow, pasteInCell } from './tableRows';

/** Leaves a code block without colours until its grammar is there, then has it read again. */
function parserOf(language: LanguageDescription): Language['parser'] {
  return language.support?.language.parser ?? ParseContext.getSkippingParser(language.load());
}

function fenceParser(info: string): Language['parser'] | null {
  const language = languageForFence(info);
  return language && parserOf(language);
}

// `markdown()` of @codemirror/lang-markdown would bring the grammars of HTML, CSS and JavaScript to every start of the
// app. Its commands know a Markdown text by the language data, so these are shared.
const { data } = commonmarkLanguage;

const parser = readBlankLines(
  noteParser.configure([
    { props: [languageDataProp.add({ Document: data }), indentNodeProp.add({ Document: () => null })] },
    parseCode({ codeParser: fenceParser }),
  ]),
);

const language = new Language(data, parser, [], 'markdown');

const markdownKeys = [
  { key: 'Enter', run: nextTableRow },
  { key: 'Tab', run: moveToCell(1), shift: moveToCell(-1) },
  { key: 'Tab', run: moveItem(1), shift: moveItem(-1) },
  { key: 'Enter', run: stayInFence },
  { key: 'Enter', run: keepMarks },
  { key: 'Enter', run: continueMarkup },
  { key: 'Backspace', run: deleteMarkup },
];

/** Notes: Markdown with the app's dialect. */
export const markdownLanguage = new LanguageSupport(language, [
  Prec.high(keymap.of(markdownKeys)),
  // An apostrophe is a letter here, and has no partner.
  language.data.of({ closeBrackets: { brackets: ['(', '[', '{', '"'] } }),
  pasteURLAsLink,
  pasteInCell,
  closeFence,
  lineDirections,
  noteColours,
  backgroundParsing,
  overscan,
]);
