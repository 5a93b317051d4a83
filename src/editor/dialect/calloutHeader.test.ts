/*
 * Checks how callout headers are read, with a compact notation for single lines and with exact
 * positions for nested quotes.
 */
import { expect, test } from 'vitest';
import { parseCalloutHeader, parseNestedCalloutHeader } from './calloutHeader';

/** The header in short: kind, "?" for an unknown one, fold sign, and what follows it. */
function brief(line: string): string | null {
  const header = parseCalloutHeader(line);
  if (!header) return null;
  // A collapsed header is foldable too, so "-" has to be tested first.
  const fold = header.collapsed ? '-' : header.foldable ? '+' : '';
  return `${header.kind}${header.known ? '' : '?'}${fold}|${line.slice(header.headerEnd)}`;
}

// "---" shrinks to "-" and then to nothing, which leaves "note", still marked as unknown.
test.each([
  ['> [!TIP] Title', 'tip| Title'],
  ['>[!hint]-', 'tip-|'],
  ['  > [!Summary]+ a', 'abstract+| a'],
  ['> [!custom-kind]', 'custom-kind?|'],
  ['> [!My-Custom--Kind]', 'my-custom-kind?|'],
  ['> [!---]', 'note?|'],
  ['> [!constructor]', 'constructor?|'],
  ['> [! note]', null],
  ['> [!note', null],
  ['[!note]', null],
])('%j', (line, expected) => {
  expect(brief(line)).toBe(expected);
});

test('a callout inside quotes is found behind its own marker', () => {
  const line = '> > [!tip]- Title';
  // The header is 9 characters long from its own marker at 2, so it ends at 11 in the full line.
  expect(parseNestedCalloutHeader(line)).toMatchObject({
    at: 2,
    header: { kind: 'tip', collapsed: true, headerEnd: 11 },
  });
  expect(parseNestedCalloutHeader('a > [!tip]')).toBeNull();
  expect(parseNestedCalloutHeader('[!tip]')).toBeNull();
});
