/** Texts of every flavour for tests: right and wrong, from this app and from others, in any script. */
const notes = `---
title: "A: b"
tags: [a, b]
---
# Title
#tag #a/b/c #1 #ü a#b %% hidden %%
> [!note] T
> a

> [!tip]-
> folded **b**
> > [!bug]+ c
> > d

> [!x-y]- Own [[e]]
> ![[a.png]]

:::tip
:::
((block)) {{embed}} {% liquid %} [TOC] key:: value
- TODO i
  id:: j
- [ ] k 📅 2024-01-01 [[m]] ^n
==o== ++p++ ^q^ ~r~ ||s|| :smile: {: .class}
\`\`\`mermaid
graph TD
\`\`\`
\`\`\`chart
type: bar
\`\`\`
\`\`\`zig {1,2} title="a b"
let a
\`\`\`
`;

/**
 * Items here differ in small ways that a formatter could wipe out: one marker has a space behind
 * it and nothing else, the next has no space and its text on the line below. Numbers jump from 1
 * to 10, nested items are indented by three, five and seven spaces, and a heading, a quote, a code
 * block and a table each open inside an item.
 */
const lists = `- a
- 
-
  b

  c
* d
1. f
10. h
    continued
  lazy
- [ ] i
- [x] [[j]]
- [/] half
   - l
     - m
       - n
- # heading in item
- > quote in item
- \`\`\`
  code
  \`\`\`
- | a | b |
  | - | - |
  | 1 | 2 |
-\tTab
 \t- odd
`;

/**
 * Rows don't match their header on purpose: under two columns, one row has three cells and another
 * has one. The pipe in the code `g|h` is bare, while the link's is escaped; `\\|` in this source
 * puts `\|` into the text. The second table has no outer pipes and runs straight into a line of
 * text. The last one has nine columns, with a different kind of inline mark in nearly every cell.
 */
const tables = `| a | b |
|---|:-:|
| c | d | e |
| f |
\`g|h\` | [[i\\|j]]

a|b
-|-
c|d
text

| **a** | ![b](c) | [[d\\|e]] | \`f\\|g\` | <br> | &amp; | https://h.i | $j$ | [l](m "n") |
|-|-|-|-|-|-|-|-|-|
| ~~a~~ | ==b== | c\\*d | <b>e</b> | | | [^1] | ![[h.png]] | ^i |
`;

/**
 * Expects text with bare `\n`, as template literals give even when their source file has Windows
 * line ends. A text that already had `\r\n` would come out with `\r\r\n`.
 */
const windows = (text: string) => text.replaceAll('\n', '\r\n');

/**
 * Maps a readable name to a whole text, so a test can walk the entries and name the one that
 * fails. The newline between `lists` and `tables` makes a blank line, as `lists` ends with one
 * already; without it the table's first row would directly follow the last item. Some texts end
 * without a newline, and the last entries test depth: sixty quote levels, twenty list levels
 * indented by 0 to 38 spaces, and two hundred opening parentheses that are never closed.
 */
export const anyText: Readonly<Record<string, string>> = {
  'a note': notes,
  lists,
  tables,
  'a Windows note with a byte-order mark': `\uFEFF${windows(notes)}`,
  'Windows lists and tables': windows(`${lists}\n${tables}`),
  blocks: `Setext\n===\nTwo\n---\n# ATX #\n## b ##  \n#\n#nospace\n***\n - - -\n+ + +\n    code\n\n\ttab\n~~~\n~~~\n\`\`\`\nopen\n> in it\n`,
  quotes:
    '> a\nlazy\n> > b\n>c\n>\n> - d\n>\n>     code\n> ```zig\n> f\n> ```\n> | a | b |\n> | - | - |\n>> # g\n> > > h ![[a.png]]\n',
  'marks in marks':
    '**a***b***c** ***d** e* _f_g_ __h__ ~~i~~ ``k`l`` `m ==n== ==o **p** [q](r)== == \\*s &amp; <b>t</b> <!-- u -->  \nhard\\\n* not * **** _it **x** it_\n',
  links:
    '**[a](b)** [a](<b c> "t") [a](b\n"c") [](d) [e]() [f][g] ![h](a.png) ![k][g] [![l](a.png)](n) [![[a.png]]](n) [o](p(q)r) [s [t] u](v) <https://w.x> https://a.b/c www.g.h i@j.kl [q](  r  )\n\n[g]: h "i"\n[^1]: m\n\nn[^1]**[^1]**[^2] ^[inline]\n',
  'links to notes':
    '[[a]] [[a|b]] [[a#b]] [[#c]] [[]] [[|]] [[g|]] [[|h]] [[i\nj]] ![[a.png|300]] **[[n]]** **![[a.png]]** ==![[t]]== [[[x]]] [[y]\n![[z.pdf]]\n![[Note#Part]]\n  ![[a.png]]  \n- [ ] ![[d]]\n\ntext ^id\n\n![[a.png]] ^block\n',
  formulas:
    '$a$ $ b $ $5 and $6 $$e$$ $$\nf\n$$\n\n$$ g $$ h\n\n**$i$** $`j`$ $k\\$l$ $$$$ $$ $\n\n$$\nn\n$$ o\n\n- $$\n  p\n  $$\n',
  HTML: '<div align="center">\n  <img src="a.png" width="300">\n\n**md** inside\n\n</div>\n<details>\n<summary>S</summary>\n\n- a\n\n</details>\n<!-- over\n\nlines -->\n<orvu-card title="a">\nb\n</orvu-card>\n<orvu-x/>\n\n<kbd>C</kbd>\n<a href="b"\n>c</a>\n',
  'right to left':
    '# שלום עולם\n\nمرحبا **بالعالم** [[رابط|وصلة]] abc `code`\n- פריט\n  1. משהו\n> [!tip] עצה\n> טקסט\n\nabc שלום def\n| א | b |\n| - | - |\n',
  'signs of all kinds':
    '👩‍👩‍👧‍👦 **👍🏽** e\u0301 Z͑ͫ̓ a\u00a0b a\u200bb 🇩🇪 한국어 \u0300start \u2028x \u0000\u0007\u001b[31m\u007f \ufeffmid ﷽ 𝕳\n# 🎉\n',
  'half-written text':
    '**a\n\n[b](c\n\n[[d\n\n![[e\n\n``f\n\n$$g\n\n==h\n\n![i](j "k\n\n<div\n\n[^l]:\n\n> [!\n\n- [\n\n- [ ]\n\n| a | b\n| -\n\n[](\n\n[[]]\n\n****\n\n$$\n',
  'drawings without text between them':
    '![[a.png]]\n![[a]]\n| a |\n| - |\n| b |\n```chart\nb\n```\n$$\na\n$$\n\n```mermaid\na\n```',
  nothing: '',
  'blank lines': '   \n\t\n \n',
  'only properties': '---\na: b\n---',
  'open properties': '---\na: b\n\ntext',
  'a deep quote': `${'> '.repeat(60)}a\n${'> '.repeat(30)}- b\n`,
  'a deep list': Array.from({ length: 20 }, (_, depth) => `${'  '.repeat(depth)}- a`).join('\n'),
  'many brackets': `${'['.repeat(200)}${']'.repeat(200)}${'('.repeat(200)}`,
};
