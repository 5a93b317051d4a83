import { defineLanguageFacet, ensureSyntaxTree, Language } from '@codemirror/language';
import { EditorState } from '@codemirror/state';
import { expect, test } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { noteParser } from './noteParser';

type Tree = ReturnType<typeof noteParser.parse>;

/** The source with its nodes in it: marks in braces, other nodes as Name(…), paragraphs as they are. */
function show(source: string): string {
  const write = (node: Tree['topNode']): string => {
    let inner = '';
    let position = node.from;
    for (let child = node.firstChild; child; child = child.nextSibling) {
      inner += source.slice(position, child.from) + write(child);
      position = child.to;
    }
    inner += source.slice(position, node.to);
    if (node.name === 'Document' || node.name === 'Paragraph') return inner;
    return node.name.endsWith('Mark') ? `{${inner}}` : `${node.name}(${inner})`;
  };
  return write(noteParser.parse(source).topNode);
}

test.each([
  // Links
  ['[[Note|Shown]]', 'Wikilink({[[}WikilinkTarget(Note){|}WikilinkAlias(Shown){]]})'],
  ['![[pic.png]]', 'Embed({![[}WikilinkTarget(pic.png){]]})'],
  ['[[a#b^c|d|e]]', 'Wikilink({[[}WikilinkTarget(a#b^c){|}WikilinkAlias(d|e){]]})'],
  ['[[]] [[|]]', 'Wikilink({[[}{]]}) Wikilink({[[}{|}{]]})'],
  ['[[a]b]]', '[Link({[}a{]})b]]'],
  ['[[a\nb]]', '[Link({[}a\nb{]})]'],
  ['![a](b)', 'Image({![}a{]}{(}URL(b){)})'],
  ['[^1]: Note', 'Link({[}^1{]}): Note'],
  ['**[[a]]**', 'StrongEmphasis({**}Wikilink({[[}WikilinkTarget(a){]]}){**})'],
  // Tags
  ['#tag at the start', 'Tag({#}tag) at the start'],
  ['# tag', 'ATXHeading1({#} tag)'],
  ['x#tag', 'x#tag'],
  ['a #tag.', 'a Tag({#}tag).'],
  ['a #a/b-c_d_ e', 'a Tag({#}a/b-c_d_) e'],
  ['a #1 #-a #', 'a #1 #-a #'],
  ['a #сад #庭/木 #é́a', 'a Tag({#}сад) Tag({#}庭/木) Tag({#}é́a)'],
  ['a #𐐀b🌱c', 'a Tag({#}𐐀b)🌱c'],
  ['a \\#b', 'a Escape(\\#)b'],
  // Highlights
  ['a ==b c== d', 'a Highlight({==}b c{==}) d'],
  ['==a ==b==', 'Highlight({==}a ==b{==})'],
  ['== a== b', '== a== b'],
  ['a ===b== c', 'a ===b== c'],
  ['==a\nb==', '==a\nb=='],
  ['a ====', 'a ===='],
  ['==**a** [[b]]==', 'Highlight({==}StrongEmphasis({**}a{**}) Wikilink({[[}WikilinkTarget(b){]]}){==})'],
  ['==#a== ==b ^c==', 'Highlight({==}#a{==}) Highlight({==}b ^c{==})'],
  // Blank lines of Windows files
  ['<div>a\r\n \r\n*b*', 'HTMLBlock(<div>a\r)\n \r\nEmphasis({*}b{*})'],
  // Block ids
  ['text ^abc-1', 'text BlockId(^abc-1)'],
  ['text ^abc-1 \t\r\nmore', 'text BlockId(^abc-1) \t\r\nmore'],
  ['text ^abc-1 more', 'text ^abc-1 more'],
  ['x^abc', 'x^abc'],
  ['^abc', 'BlockId(^abc)'],
  ['a ^b_c ^', 'a ^b_c ^'],
  // Math
  ['$a$b', 'InlineMath({$}a{$})b'],
  ['$a$1', '$a$1'],
  ['$ a$', '$ a$'],
  ['$5 and $6', '$5 and $6'],
  ['$a\nb$ $$', '$a\nb$ $$'],
  ['$$\na $b$\n$$', 'BlockMath({$$}\na $b$\n{$$})'],
  ['$$ a\n b_c_ $$ d\n  $$', 'BlockMath({$$} a\n b_c_ $$ d\n  {$$})'],
  ['> $$\n> a\n> $$', 'Blockquote({>} BlockMath({$$}\n{>} a\n{>} {$$}))'],
  ['$$ a_1 b_1 $$\n$$ c $$', 'BlockMath({$$} a_1 b_1 {$$})\nBlockMath({$$} c {$$})'],
  ['> $$ a_1 b_1 $$ \n> c', 'Blockquote({>} BlockMath({$$} a_1 b_1 {$$}) \n{>} c)'],
  ['from $$ to $$', 'from $$ to $$'],
  ['$$$$ a', '$$$$ a'],
  ['$a_1 _b_$', 'InlineMath({$}a_1 _b_{$})'],
  // What belongs to the standard grammar stays its own
  ['`[[a]] #b ==c== $d$ `', 'InlineCode({`}[[a]] #b ==c== $d$ {`})'],
  // A dash begins an item, though nothing stands in it yet
  ['a\n-', 'a\nBulletList(ListItem({-}))'],
  ['a\r\n- \r\nb', 'a\r\nBulletList(ListItem({-} \r))\nb'],
  ['a\n--', 'SetextHeading2(a\n{--})'],
  ['- [ ] #a', 'BulletList(ListItem({-} Task(TaskMarker([ ]) Tag({#}a))))'],
])('%j', (source, tree) => {
  expect(show(source)).toBe(tree);
});

test.each([
  ['---\ntitle: x\n---\nbody', 'Frontmatter({---}\nFrontmatterYaml(title: x)\n{---})\nbody'],
  ['---\r\na: 1\r\n--- \t\r\nbody', 'Frontmatter({---\r}\nFrontmatterYaml(a: 1\r)\n{--- \t\r})\nbody'],
  ['---\n---', 'Frontmatter({---}\n{---})'],
  ['---\n\n---\n# a', 'Frontmatter({---}\n\n{---})\nATXHeading1({#} a)'],
  ['---', 'Frontmatter({---})'],
  ['---\n', 'Frontmatter({---}\n)'],
  ['---\na: 1\n ---\n\n# b\n', 'Frontmatter({---}\nFrontmatterYaml(a: 1\n ---\n\n# b\n))'],
  ['\uFEFF---\na: 1\n---\n', 'Frontmatter({\uFEFF---}\nFrontmatterYaml(a: 1)\n{---})\n'],
  ['\uFEFF# a\n# b', '\uFEFFATXHeading1({#} a)\nATXHeading1({#} b)'],
  ['----\na', 'HorizontalRule(----)\na'],
  ['--- \na', 'HorizontalRule(--- )\na'],
  ['\n---\na\n---', '\nHorizontalRule(---)\nSetextHeading2(a\n{---})'],
])('properties: %j', (source, tree) => {
  expect(show(source)).toBe(tree);
});

test('the bar of a link in a table cell is no part of its target', () => {
  expect(show('|a|\n|-|\n|[[b\\|c]]|')).toContain('Wikilink({[[}WikilinkTarget(b){\\|}WikilinkAlias(c){]]})');
});

test.each([
  '|a|b|\n|-|-|\n|1|\\||\n||2|\nend',
  'text\na|b\n-|-\n1|2|3\n\ntext',
  'text\n|a|\n|:-:|\n|-|\n|-|',
  '> |a|\n> |-|\n> |b|',
])('the table in %j is the same in a Windows file', (source) => {
  const plain = show(source);
  expect(plain).toContain('Table(');
  expect(show(source.replaceAll('\n', '\r\n')).replaceAll('\r', '')).toBe(plain);
});

test('after any edits the editor has the tree that the whole text gives', () => {
  const pieces = [
    '---',
    '\n---\n',
    '\n',
    '\n\n',
    '\r\n',
    'a',
    ' b ',
    '[[',
    '|',
    ']]',
    '#tag',
    '==',
    '$',
    '$$',
    '^id',
    '> ',
  ] as const;
  const blocks = ['- [ ] ', '# ', '```\n', '**', '\\', 'many words '.repeat(15)] as const;
  const language = new Language(defineLanguageFacet(), noteParser);
  const nodes = (tree: Tree | null) => {
    const found: string[] = [];
    tree?.iterate({ enter: ({ name, from, to }) => void found.push(`${name} ${from}-${to}`) });
    return found.join('\n');
  };

  for (let seed = 1; seed <= 150; seed += 1) {
    const random = new SeededRandom(seed);
    const write = (length: number) => Array.from({ length }, () => random.pick([...pieces, ...blocks])).join('');
    const doc = `${random.pick(['', '\n', '\n\n', '\uFEFF'])}---\n${write(60)}`;
    let state = EditorState.create({ doc, extensions: [language] });
    for (let edit = 0; edit < 10; edit += 1) {
      ensureSyntaxTree(state, state.doc.length, 10_000);
      const from = random.below(random.pick([3, state.doc.length]));
      const to = Math.min(from + random.below(4), state.doc.length);
      state = state.update({ changes: { from, to, insert: write(random.below(2)) } }).state;
      const tree = ensureSyntaxTree(state, state.doc.length, 10_000);
      expect(nodes(tree), `seed ${seed}, edit ${edit}`).toBe(nodes(noteParser.parse(state.doc.toString())));
    }
  }
});

test.each([
  ['quotes', '>'.repeat(5000)],
  ['lists', '- '.repeat(5000)],
  ['links', '[a]('.repeat(60_000)],
  ['blanks', `a${' '.repeat(200_000)}b`],
])('%s without an end are read at once, and not too deep to be drawn', (_, source) => {
  const { topNode } = noteParser.parse(`${source}\n\n*b*`);
  let depth = 0;
  for (let node: typeof topNode | null = topNode; node; node = node.firstChild?.nextSibling ?? node.firstChild)
    depth += 1;
  expect(depth).toBeLessThan(250);
  expect(topNode.lastChild?.firstChild?.name).toBe('Emphasis');
});
