import { expect, test } from 'vitest';
import { headingSlug } from '../../../src/editor/dialect/headingSlug';
import { noteParser } from '../../../src/editor/dialect/noteParser';
import { findFrontmatter } from '../../../src/shared/text/frontmatterBounds';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { daysIn } from './days';
import { headOf, readFileBlocks } from './fileBlocks';
import { readNoteText, textOf } from './noteText';
import { rereadBlocks } from './rereadBlocks';

const links = (text: string) => readNoteText(text).links.map(({ target }) => target);

test('reads headings, tags, links, block names and task boxes with their places', () => {
  const text = [
    '---',
    'title: "[[not here]] #nor"',
    '---',
    '# Beds *next* [[Year 2027|year]] #plan ^top',
    'Über #Gärten/süd, ![[map.png|300]] and [[Soil notes#Clay|clay]] ^a1',
    '- [x] one',
    '- [ ] two #todo',
    '> ## In a quote [[Quoted]]',
    '',
    'Under\nlined `#2`',
    '---',
  ].join('\n');
  const found = readNoteText(text);
  expect(found).toMatchObject({
    headings: [
      { level: 1, text: 'Beds next year #plan' },
      { level: 2, text: 'Under lined #2' },
    ],
    tags: ['plan', 'Gärten/süd', 'todo'],
    blocks: ['top', 'a1'],
    tasks: [true, false],
  });
  expect(found.links.map(({ target, embed }) => [target, embed])).toEqual([
    ['Year 2027', false],
    ['map.png', true],
    ['Soil notes#Clay', false],
    ['Quoted', false],
  ]);
  expect(found.links.map(({ from, to }) => text.slice(from, to))).toEqual(found.links.map(({ target }) => target));
  expect(text.slice(found.headings[1]?.from)).toMatch(/^Under/);
});

test.each([
  ['`[[a]] #b` [[c]]'],
  ['``[[a]]\n`#b`` [[c]]'],
  ['```md\n[[a]]\n#b\n- [ ] x\n```\n[[c]]'],
  ['~~~\n[[a]]\n```\n#b\n~~~\n[[c]]'],
  ['- x\n\n      [[a]] #b\n\n  [[c]]'],
  ['    [[a]] #b\n\n[[c]]'],
  ['<!-- [[a]]\n\n#b ^c -->\n[[c]]'],
  ['x <!-- [[a]] #b --> [[c]]'],
  ['<div title="[[a]]">\n#b\n</div>\n\n[[c]]'],
  ['$$\n[[a]] #b\n$$ and $[[a]]$ [[c]]'],
  ['\\[[a]] \\#b [[c]]'],
  ['http://example.org/[[a]] [[c]]'],
  ['[[a\nb]] [[a]b]] [[c]]'],
])('counts nothing inside code, comments and math: %j', (text) => {
  const found = readNoteText(text);
  expect({ ...found, links: links(text) }).toEqual({ headings: [], tags: [], blocks: [], tasks: [], links: ['c'] });
});

const signs =
  '# |#a|[[b]]|![[c|d]]|`|``|==|$|$$|*|_|~~|[|](e)|]|<!--|-->|<f>|\\|^g|&amp;| |\n|\n\n|> |- |- [ ] |    |```|h|@i.org|http://j.k/'.split(
    '|',
  );
signs.push('|');

test('finds what the whole grammar finds, in any order of its signs', () => {
  const random = new SeededRandom(5);
  for (let round = 0; round < 3000; round++) {
    const text = Array.from({ length: 12 }, () => signs[random.below(signs.length)]).join('');
    const tree: string[] = [];
    noteParser.parse(text).iterate({
      enter({ name, from, to }) {
        if (/^(?:Tag|BlockId|TaskMarker|WikilinkTarget)$/.test(name)) tree.push(`${name} ${text.slice(from, to)}`);
      },
    });
    const { tags, blocks, tasks, links } = readNoteText(text);
    const found = [
      ...tags.map((name) => `Tag #${name}`),
      ...blocks.map((name) => `BlockId ^${name}`),
      ...tasks.map(() => 'TaskMarker [ ]'),
      ...links.map(({ target }) => `WikilinkTarget ${target}`),
    ];
    expect(found.sort(), JSON.stringify(text)).toEqual(tree.sort());
  }
});

test('an edited text read again is as if read for the first time', () => {
  const lines =
    '\n\n/\n\n/\n---\n/---\n/\n===\n/\n```\n/\n1. /\n<div>\n/\n|a|b|\n/\n|-|-|\n/é/庭/ 2026-05-01 / 2027-01-31 '.split(
      '/',
    );
  const bytesOf = (text: string) => new TextEncoder().encode(text);
  const random = new SeededRandom(10);
  const piece = (from: readonly string[]) => from[random.below(from.length)];
  const some = (count: number) => Array.from({ length: count }, () => piece(random.pick([signs, lines]))).join('');
  for (let round = 0; round < 80; round++) {
    let text = random.pick(['', '---\n', '\uFEFF---\na: 2025-01-01\n---\n', '\uFEFF# a\n']) + some(800);
    let reading = readFileBlocks(bytesOf(text));
    for (let edit = 0; edit < 20; edit++) {
      const from = random.below(random.pick([10, text.length]));
      text = text.slice(0, from) + some(random.below(4)) + text.slice(from + random.pick([0, 1, random.below(60)]));
      reading = rereadBlocks(reading, bytesOf(text));
      expect(reading.blocks, `round ${round}, edit ${edit}`).toEqual(readFileBlocks(bytesOf(text)).blocks);
      const properties = findFrontmatter(text);
      expect(findFrontmatter(headOf(reading))).toEqual(properties);
      expect([...new Set(reading.blocks.flatMap(({ days }) => days))]).toEqual(daysIn(text.slice(properties?.end)));
      expect(textOf(reading.blocks).headings.map(({ from }) => from)).toEqual(
        readNoteText(text).headings.map(({ from }) => bytesOf(text.slice(0, from)).length),
      );
    }
  }
});

test.each([
  ['Hello, World!', 'hello-world'],
  ['  a  -_ b  ', 'a-b'],
  ['Élan & Čas 2', 'élan-čas-2'],
  ["Don't panic", 'dont-panic'],
  ['庭の木', '庭の木'],
  ['!?', 'section'],
])('names the heading %j %s', (text, slug) => {
  expect(headingSlug(text)).toBe(slug);
});

test.each([
  ['nested lists', '- '.repeat(50_000)],
  ['links without an end', '#a '.concat('[a](b'.repeat(100_000))],
  ['links to nothing', '#a [a] '.repeat(100_000)],
  ['tags without an end', '#a '.concat('<!A '.repeat(100_000))],
  ['brackets', '[['.repeat(100_000)],
  ['numbers in brackets, over many lines', `[\n${'1,\n'.repeat(100_000)}`],
  ['a title without an end', `[a]: b "${'c\n'.repeat(100_000)}`],
  ['many lines, from Windows', 'a b\r\n'.repeat(100_000)],
  ['a long table, from Windows', `a|b\r\n-|-\r\n${'a|b\r\n'.repeat(100_000)}`],
  ['marks in a heading', `# ${'a_ '.repeat(100_000)}`],
])('a text of %s holds nobody up', { timeout: 60_000 }, (_, text) => {
  expect(() => readNoteText(text)).not.toThrow();
});
