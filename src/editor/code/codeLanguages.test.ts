import { expect, test } from 'vitest';
import {
  codeLanguageByExtension,
  fenceLanguages,
  languageForFence,
  languageForPath,
  languageLabel,
} from './codeLanguages';

test.each([
  ['notes/todo.txt', 'TXT', undefined],
  ['Makefile', 'Text', undefined],
  ['.gitignore', 'Text', undefined],
  ['v1.2/notes', 'Text', undefined],
  ['app.JSON', 'JSON', 'JSON'],
  ['a.md', 'MD', undefined],
  ['tool.py', 'PY', undefined],
  ['page.htm', 'HTML', 'HTML'],
  ['a.js', 'JavaScript', 'JavaScript with JSX'],
])('%s is called %s', (path, label, grammar) => {
  expect([languageLabel(path), languageForPath(path)?.name]).toEqual([label, grammar]);
});

test.each([
  ['TypeScript title="x"', 'TypeScript'],
  ['  js', 'JavaScript'],
  ['console\tmore', 'Shell'],
  ['ini', 'Properties'],
  ['mermaid', undefined],
  ['', undefined],
  ['constructor', undefined],
])('a code block "%s" is read as %s', (info, grammar) => {
  expect(languageForFence(info)?.name).toBe(grammar);
});

test('every grammar can be fetched', async () => {
  const files = [...codeLanguageByExtension.values()].map(({ lang }) => lang);
  for (const language of new Set([...files, ...fenceLanguages.values()])) {
    const { parser } = (await language.load()).language;
    expect([language.name, parser.parse('a = "b" # c').length]).toEqual([language.name, 11]);
  }
});
