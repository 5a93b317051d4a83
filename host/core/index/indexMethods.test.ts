/*
 * Drives the index methods through a host over files in memory, calling them by name the way a
 * connected page does. Tests fill a vault, ask or change something, and compare the answers or the
 * text of the files afterwards. Two ways of writing matter here: `call('write', …)` goes through
 * the host, while `put` changes the stored bytes behind its back, so that noticing outside changes
 * can be tested too. Two tests compare an index that has lived through edits with a fresh reading
 * of the same content.
 */
import { expect, test, vi } from 'vitest';
import { SeededRandom } from '../../../tests/support/seededRandom';
import { createHost } from '../createHost';
import type { Json } from '../host';
import { type MemoryFiles, memoryFiles } from '../memoryFiles';

/**
 * The texts are stored before the host is created, so it meets them as files that were there
 * already. Handing in `files` opens another host over the same store; with no texts given, that
 * changes nothing in it.
 */
function openVault(texts: Record<string, string> = {}, files: MemoryFiles = memoryFiles()) {
  // Writes past the host, which gets no call for it.
  const put = (path: string, text: string) => files.write(path, new TextEncoder().encode(text));
  for (const [path, text] of Object.entries(texts)) put(path, text);
  const page = createHost(files).connect(null, vi.fn());
  // biome-ignore lint/suspicious/noExplicitAny: answers are looked at, whatever they are
  const call = (method: string, ...args: Json[]): any => page.call(method, args);
  return { files, put, page, call };
}

test('tells of a note what stands in it', () => {
  // The byte-order mark, the umlauts and the "\r\n" breaks are there on purpose: each can shift a
  // position or spoil a match when a reader assumes plain "\n" text in ASCII.
  const text = [
    '\uFEFF---',
    'title: Übers Jahr',
    'tags: [garden, "#beds"]',
    'due: 2026-10-14',
    'start: 2026-10-14T09:30',
    'effort: 2.5',
    'phone: 0171234567',
    'done: false',
    'empty:',
    'plot: [[Plot 14]]',
    'people: ["[[Priya]]", Tomas]',
    'size: {w: 1, h: [2]}',
    'constructor: "12"',
    '---',
    'Äpfel #garden',
    '## Übersicht ^top',
    '- [x] [[Soil notes#Clay|clay]]',
    '- [ ] ![[map.png]]',
  ].join('\r\n');
  const { call } = openVault({ 'a.md': text });
  const meta = call('meta', 'a.md');
  // Several rules meet in this answer. A number with a leading zero and a quoted "12" stay text.
  // `garden` stands in the properties and in the body but is listed once, and "#beds" loses its
  // sign. Links from properties come before those of the body, keep their heading and drop their
  // label. "^top" becomes a block and leaves the heading's text and slug.
  expect(meta).toEqual({
    path: 'a.md',
    title: 'Übers Jahr',
    hash: call('host.sha256', call('read', 'a.md')),
    mtime_ms: expect.any(Number),
    ctime_ms: expect.any(Number),
    fm_ok: true,
    frontmatter: {
      title: { t: 'text', v: 'Übers Jahr' },
      tags: {
        t: 'list',
        v: [
          { t: 'text', v: 'garden' },
          { t: 'text', v: '#beds' },
        ],
      },
      due: { t: 'date', v: '2026-10-14' },
      start: { t: 'datetime', v: '2026-10-14T09:30' },
      effort: { t: 'number', v: 2.5 },
      phone: { t: 'text', v: '0171234567' },
      done: { t: 'bool', v: false },
      empty: { t: 'null' },
      plot: { t: 'text', v: '[[Plot 14]]' },
      people: {
        t: 'list',
        v: [
          { t: 'text', v: '[[Priya]]' },
          { t: 'text', v: 'Tomas' },
        ],
      },
      size: {
        t: 'object',
        v: [
          ['w', { t: 'number', v: 1 }],
          ['h', { t: 'list', v: [{ t: 'number', v: 2 }] }],
        ],
      },
      constructor: { t: 'text', v: '12' },
    },
    tags: ['garden', 'beds'],
    headings: [{ level: 2, text: 'Übersicht', slug: 'übersicht', b_start: expect.any(Number) }],
    blocks: [{ id: 'top' }],
    links: [{ target: 'Plot 14' }, { target: 'Priya' }, { target: 'Soil notes#Clay' }, { target: 'map.png' }],
    tasks: { total: 2, done: 1 },
  });
  // `b_start` counts UTF-8 bytes, not string positions. Before this heading the mark takes three
  // bytes instead of one unit, and "Ü" and "Ä" take two each, so the byte offset is 4 greater than
  // the string index. Slicing the string itself would miss the heading.
  const bytes = new TextEncoder().encode(text);
  expect(new TextDecoder().decode(bytes.slice(meta.headings[0].b_start))).toMatch(/^## Übersicht/);
});

// Guards against an entry that depends on what the note said before: the same text must give the
// same answer whether it replaced an earlier one or came as a new file.
test('tells the same of a long note that was edited as of a new one', () => {
  const { call } = openVault();
  // The separator goes in twice, each time as 2000 copies of 17 characters, so the middle has
  // 34,000 characters on either side. The properties at the top and the heading, link and task at
  // the end stay the same in every version.
  const text = (middle: string) =>
    ['---\ntags: a\n---\n', middle, '\n## Ä [[b]]\n- [ ] #c\n'].join('\nwords and words\n'.repeat(2000));
  // Every pass overwrites the same note, so the previous middle is what the index knew before. The
  // open code fence is the hardest case, because it changes how everything after it reads, and the
  // next pass must undo that. "é" takes two bytes, which moves the byte position of the last
  // heading by one more than its length in characters.
  for (const middle of ['', '#d ^e', '```\n#d', '## F\n#d 2026-10-14', 'é [[g]]']) {
    call('write', 'long.md', text(middle));
    // Path and times rightly differ between the two files, so they are taken out; all else, the
    // hash included, has to agree.
    const { path, ctime_ms, mtime_ms, ...meta } = call('meta', 'long.md');
    // The hash as a name gives each version a path of its own, so that this entry can't build on
    // an earlier one.
    const fresh = `${meta.hash}.md`;
    call('write', fresh, text(middle));
    expect(call('meta', fresh)).toMatchObject(meta);
  }
});

test('has an entry for every file, and none for what is no file', () => {
  const { call, files } = openVault({
    'a.png': 'x',
    'b.canvas': '{',
    '.orvu/preferences.json': '{}',
    'bad.md': '---\na: [\n---\n#t',
  });
  // Written as bytes because `put` encodes to UTF-8, and 0xFC can't occur there. The file still
  // gets an entry with the hash of its bytes, only without properties.
  files.write('latin.md', new Uint8Array([0x66, 0xfc, 0x72]));
  for (const path of ['a.png', 'b.canvas', '.orvu/preferences.json', 'latin.md']) {
    const hash = call('host.sha256', call('read', path));
    expect(call('meta', path)).toMatchObject({ path, hash, fm_ok: true, frontmatter: {}, title: null });
  }
  // The unclosed list makes the properties unreadable, which is told by `fm_ok` and an empty
  // `frontmatter`. The body is read all the same, so its tag is found.
  expect(call('meta', 'bad.md')).toMatchObject({ fm_ok: false, frontmatter: {}, tags: ['t'] });
  // A missing file and a folder both give null in their own place, so the answers stay in step
  // with the paths asked for.
  expect(call('metaBatch', ['none.md', '.orvu', 'a.png'])).toEqual([null, null, call('meta', 'a.png')]);
});

test('answers for the file as it is, though nobody told of a change', () => {
  const { call, put } = openVault({ 'a.md': 'one' });
  const before = call('meta', 'a.md');
  // No call reports this change; the next question has to find it by itself.
  put('a.md', '#two');
  expect(call('meta', 'a.md')).toMatchObject({ tags: ['two'] });
  expect(call('meta', 'a.md').hash).not.toBe(before.hash);
  // Asked after `meta` has met the change, this shows that the new tag also reached the answer
  // over the whole vault, not just the single entry.
  expect(call('tags')).toEqual([['two', 1]]);
  put('new.md', '#two');
  expect(call('meta', 'new.md').tags).toEqual(['two']);
  expect(call('tags')).toEqual([['two', 2]]);
});

// Of several files with the name, the one with the fewest folders wins: "Soil" means
// Garden/Soil.md, not Old/Garden/Soil.md. The end of a path counts by whole names, so "den/Soil"
// finds nothing. An exact name goes before one with ".md" added, which decides "log" and
// "Map.canvas". Only the note extension may be left out, hence null for "Map". "constructor" must
// not find something that plain objects inherit, and files in the hidden trash are no targets.
test.each([
  ['Soil', 'Garden/Soil.md'],
  ['soil.MD', 'Garden/Soil.md'],
  ['Garden/Soil', 'Garden/Soil.md'],
  ['Old/Garden/Soil', 'Old/Garden/Soil.md'],
  ['den/Soil', null],
  ['../Garden/Soil.md', 'Garden/Soil.md'],
  ['/Garden/Soil.md', 'Garden/Soil.md'],
  ['Map.png', 'Garden/Map.png'],
  ['Map', null],
  ['Map.canvas', 'Map.canvas'],
  ['Café', 'Café.md'],
  ['log', 'log'],
  ['', null],
  ['constructor', null],
  ['Trashed', null],
])('the link text %j means %s', (text, path) => {
  // The accent in the last name is a character of its own, whereas the link may spell the letter
  // as one.
  const names = [
    'Old/Garden/Soil.md',
    'Garden/Soil.md',
    'Garden/Map.png',
    'Map.canvas',
    'Map.canvas.md',
    'Cafe\u0301.md',
  ];
  const { call } = openVault(
    Object.fromEntries([...names, 'log', 'log.md', '.orvu/trash/Trashed.md'].map((name) => [name, ''])),
  );
  // Composes the accent before comparing, since the file's name and the expected one may be
  // spelled in different forms. A null answer passes through as null.
  expect(call('resolveTarget', text)?.normalize('NFC') ?? null).toBe(path);
});

/**
 * Each row gives the vault before, the move, and the texts expected after it, under their new
 * paths; `after` names only the files that are looked at. A link changes when it would otherwise
 * lead elsewhere, and that can concern a file that didn't move: when Soil.md becomes Earth.md,
 * "[[Earth]]" would turn to it, so the link to x/y/Earth.md is written out in full. Links in code
 * stay as they are, and a new name that no link can hold, or a hidden place, leaves the links
 * alone.
 */
const moves: [what: string, texts: Record<string, string>, from: string, to: string, after: Record<string, string>][] =
  [
    [
      'a new name, with heading, label, embed and case',
      {
        'a.md': '[[Soil#Clay|the clay]] ![[soil]] [[Garden/Soil.md]] `[[Soil]]`\r\n[[Soils]]',
        'Garden/Soil.md': '[[Soil]]',
      },
      'Garden/Soil.md',
      'Garden/Earth.md',
      {
        'a.md': '[[Earth#Clay|the clay]] ![[Earth]] [[Garden/Earth.md]] `[[Soil]]`\r\n[[Soils]]',
        'Garden/Earth.md': '[[Earth]]',
      },
    ],
    [
      'another folder, where a name says enough',
      { 'a.md': '[[Soil]] [[Garden/Soil]]', 'Garden/Soil.md': '' },
      'Garden/Soil.md',
      'Home/Soil.md',
      { 'a.md': '[[Soil]] [[Home/Soil]]' },
    ],
    [
      'a name that another file has too',
      { 'a.md': '[[Soil]] [[Earth]]', 'x/Soil.md': '', 'Earth.md': '' },
      'x/Soil.md',
      'x/Earth.md',
      { 'a.md': '[[x/Earth]] [[Earth]]' },
    ],
    [
      'a place where it would take links from another file',
      { 'a.md': '[[Earth]]', 'x/y/Earth.md': '', 'Soil.md': '' },
      'Soil.md',
      'Earth.md',
      { 'a.md': '[[x/y/Earth]]' },
    ],
    [
      'another name, from every note that means it',
      {
        'a/diary.md': '[[diary]]',
        'a/b.md': '[[diary]] [[../b/diary]]',
        'b/b.md': '[[diary]] ![[img/1.png]] [[a/diary]]',
        'b/diary.md': '',
        'c.md': '[[diary]]',
      },
      'a/diary.md',
      'a/Rome.md',
      {
        'a/Rome.md': '[[Rome]]',
        'a/b.md': '[[Rome]] [[../b/diary]]',
        'b/b.md': '[[Rome]] ![[img/1.png]] [[a/Rome]]',
        'c.md': '[[Rome]]',
      },
    ],
    [
      'a folder where others have the names of its links',
      {
        'a/img/1.png': '',
        'b/img/1.png': '',
        'b/n.md': '![[./img/1.png]] ![[1.png]] [[./m]]',
        'b/m.md': '',
        'm.md': '',
        'a/o.md': '[[n]]',
        'n.md': '',
      },
      'b/n.md',
      'a/n.md',
      { 'a/n.md': '![[b/img/1.png]] ![[1.png]] [[b/m]]', 'a/o.md': '[[n]]' },
    ],
    [
      'a folder, where Markdown links and pictures would show those of others',
      {
        'a/img/1.png': '',
        'b/img/1.png': '',
        'a/My (old) plan.md': '',
        'b/My (old) plan.md': '',
        'b/n.md':
          '---\na: 1\n---\n![x](img/1.png) [p](<My (old) plan.md#Top> "t") [w](https://x.example/img/1.png)\n`[x](img/1.png)`\n',
      },
      'b/n.md',
      'a/n.md',
      {
        'a/n.md':
          '---\na: 1\n---\n![x](../b/img/1.png) [p](../b/My%20%28old%29%20plan.md#Top "t") [w](https://x.example/img/1.png)\n`[x](img/1.png)`\n',
      },
    ],
    [
      'another name, where Markdown links and pictures would lead to those of others',
      {
        'a/img/1.png': '',
        'b/img/1.png': '',
        'a/n.md': '![x](img/1.png)',
        'b/n.md': '![x](./img/1.png) [[m]]\n\n[p]: <img/1.png>\n',
        'c.md': '[x](b/img/1.png) `[x](b/img/1.png)`',
      },
      'b/img/1.png',
      'b/img/My 2.png',
      {
        'b/n.md': '![x](img/My%202.png) [[m]]\n\n[p]: img/My%202.png\n',
        'c.md': '[x](b/img/My%202.png) `[x](b/img/1.png)`',
      },
    ],
    [
      'another name of a picture that is named from the folder of the note',
      { 'a/img/1.png': '', 'b/img/1.png': '', 'b/n.md': '![[./img/1.png]] ![[img/1.png]]' },
      'b/img/1.png',
      'b/img/2.png',
      { 'b/n.md': '![[b/img/2.png]] ![[img/1.png]]' },
    ],
    [
      'another name in a folder whose name no link can hold',
      { 'a.md': '[x](C%23%20course/Plan.md#Top) [[Plan]]', 'C# course/Plan.md': '' },
      'C# course/Plan.md',
      'C# course/Goals.md',
      { 'a.md': '[x](C%23%20course/Goals.md#Top) [[Goals]]' },
    ],
    [
      'a name that would read as the address of an app, as an entity or as a formula',
      { 'a.md': '$5 [x](Q%26amp;A%3A%20Plan.md) ![](Q%26amp;A%3A%20Plan.md)', 'Q&amp;A: Plan.md': '' },
      'Q&amp;A: Plan.md',
      'Book: R&D $1.md',
      { 'a.md': '$5 [x](Book%3A%20R&D%20%241.md) ![](Book%3A%20R&D%20%241.md)' },
    ],
    [
      'a folder with all it holds',
      { 'a.md': '[[old/Plan]] [[Plan]]', 'old/Plan.md': '[[old/map.png]]', 'old/map.png': '' },
      'old',
      'new/place',
      { 'a.md': '[[new/place/Plan]] [[Plan]]', 'new/place/Plan.md': '[[new/place/map.png]]' },
    ],
    [
      'another name of a picture with brackets in it',
      {
        'a.md': '(![](img/photo%20(1).webp)) ![[photo (1).webp]]\n\n[p]: img/photo%20(1).webp',
        'img/photo (1).webp': '',
      },
      'img/photo (1).webp',
      'img/Sea.webp',
      { 'a.md': '(![](img/Sea.webp)) ![[Sea.webp]]\n\n[p]: img/Sea.webp' },
    ],
    [
      'another name of a folder, which some links lead to themselves',
      {
        'a.md': '[1](Docs/) [2](<Docs/My (old) plans/> "t") [3](./Docs) [[Docs/]] [[Docs]] [4](Docs2/) `[5](Docs/)`',
        'x/b.md': '[1](../Docs/#a) [2](Docs/) [[x/Docs/]]\n\n[d]: ../Docs/My%20(old)%20plans\n',
        'Docs/c.md': '[1](./) [2](../x/Docs/) [3](<My (old) plans/>) [4](../Docs/)',
        'Docs/My (old) plans/d.md': '[1](..) [2](../../x/)',
        'b.canvas': '{"text":"[a](Docs/) [[Docs/]]"}',
        'x/Docs/e.md': '[1](Docs/)',
        'Docs2/f.md': '',
      },
      'Docs',
      'x/My papers',
      {
        'a.md':
          '[1](x/My%20papers/) [2](x/My%20papers/My%20%28old%29%20plans/ "t") [3](x/My%20papers/) [[x/My papers/]] [[Docs]] [4](Docs2/) `[5](Docs/)`',
        'x/b.md': '[1](My%20papers/#a) [2](Docs/) [[x/Docs/]]\n\n[d]: My%20papers/My%20%28old%29%20plans/\n',
        'x/My papers/c.md': '[1](./) [2](../Docs/) [3](<My (old) plans/>) [4](./)',
        'x/My papers/My (old) plans/d.md': '[1](..) [2](../../)',
        'x/Docs/e.md': '[1](../My%20papers/)',
        'b.canvas': '{"text":"[a](x/My%20papers/) [[x/My papers/]]"}',
      },
    ],
    [
      'a note with a folder of its name beside it',
      { 'a.md': '[1](Docs/) [2](Docs.md) [[Docs/]] [[Docs]]', 'Docs.md': '', 'Docs/b.md': '' },
      'Docs.md',
      'Plan.md',
      { 'a.md': '[1](Docs/) [2](Plan.md) [[Docs/]] [[Plan]]' },
    ],
    [
      'a folder with a note of its name beside it',
      { 'a.md': '[1](Docs/) [2](Docs.md) [[Docs/]] [[Docs]]', 'Docs.md': '', 'Docs/b.md': '' },
      'Docs',
      'Plans',
      { 'a.md': '[1](Plans/) [2](Docs.md) [[Plans/]] [[Docs]]' },
    ],
    [
      'a folder from which other programs would not find the folders that it links to',
      { 'a.md': '[1](b/c/) [2](/b/c/) [[b/c/]]', 'b/c/d.md': '' },
      'a.md',
      'b/a.md',
      { 'b/a.md': '[1](c/) [2](/b/c/) [[b/c/]]' },
    ],
    [
      'links in properties, however they are written',
      {
        'a.md':
          '---\n# [[Plan]]\na: [[Plan]] # c\nb: ["[[Plan|x]]", \'[[Plan]]\', z]\nc:\n  - "see [[Plan#a]]"\nd: |\n  [[Plan]]\n  "x"\nPlan: Plan\n---\n',
        'Plan.md': '',
      },
      'Plan.md',
      "Ana's plan, 2.md",
      {
        'a.md':
          '---\n# [[Plan]]\na: "[[Ana\'s plan, 2]]" # c\nb: ["[[Ana\'s plan, 2|x]]", \'[[Ana\'\'s plan, 2]]\', z]\nc:\n  - "see [[Ana\'s plan, 2#a]]"\nd: |\n  [[Ana\'s plan, 2]]\n  "x"\nPlan: Plan\n---\n',
      },
    ],
    [
      'the sound of a meeting',
      { 'meetings/a.md': '---\naudio: meetings/a.ogg\n---\n', 'meetings/a.ogg': '' },
      'meetings',
      'talks',
      { 'talks/a.md': '---\naudio: talks/a.ogg\n---\n' },
    ],
    [
      'cards on boards',
      {
        'b.canvas':
          '{"nodes":[\n\t{"id":"1","file":"x/a.md", "text":"[[a]] \\"file\\": \\"x/a.md\\""},{"file" : "y.md"}],\n"more":1e3}',
        'x/a.md': '',
      },
      'x/a.md',
      'x/"b".md',
      {
        'b.canvas':
          '{"nodes":[\n\t{"id":"1","file":"x/\\"b\\".md", "text":"[[\\"b\\"]] \\"file\\": \\"x/a.md\\""},{"file" : "y.md"}],\n"more":1e3}',
      },
    ],
    [
      'the links of a card, as other programs write them',
      { 'maps/b.canvas': '{"text":"[a](../x/a.md#Part) ![](../x/a.md)"}', 'x/a.md': '' },
      'x/a.md',
      'maps/My b.md',
      { 'maps/b.canvas': '{"text":"[a](My%20b.md#Part) ![](My%20b.md)"}' },
    ],
    [
      'the background of a group',
      { 'b.canvas': '{"background":"x/sky.png"}', 'x/sky.png': '' },
      'x',
      'y',
      { 'b.canvas': '{"background":"y/sky.png"}' },
    ],
    [
      'a card that spells it otherwise',
      { 'b.canvas': '{"file":"Ka\u0308se.md"}', 'K\u00e4se.md': '' },
      'K\u00e4se.md',
      'Brie.md',
      { 'b.canvas': '{"file":"Brie.md"}' },
    ],
    [
      'a card, from a name that no link can hold',
      { 'b.canvas': '{"file":"Plan #2.md"}', 'Plan #2.md': '' },
      'Plan #2.md',
      'Plan.md',
      { 'b.canvas': '{"file":"Plan.md"}' },
    ],
    [
      'a name that no link can hold, which leaves links alone',
      { 'a.md': '[[Plan]]', 'Plan.md': '' },
      'Plan.md',
      'Plan #2.md',
      { 'a.md': '[[Plan]]' },
    ],
    [
      'a hidden place, which leaves links alone',
      { 'a.md': '[[Plan]]', 'Plan.md': '' },
      'Plan.md',
      '.orvu/trash/Plan.md',
      { 'a.md': '[[Plan]]' },
    ],
  ];

test.each(moves)('links follow a file to %s', (_, texts, from, to, after) => {
  const { call } = openVault(texts);
  call('movePath', from, to);
  for (const [path, text] of Object.entries(after)) expect(call('readText', path)).toBe(text);
});

// Plays random changes on one long-lived host and compares it with a host that has just started
// over the same files. What differs is something the old one failed to update or to forget.
test('after any changes the answers are those of a new start', async () => {
  // A fixed seed makes every run play the same steps, so a round that fails will fail again.
  const random = new SeededRandom(11);
  const files = memoryFiles();
  const { call, put, page } = openVault({}, files);
  // The same names recur in several folders, so that links are ambiguous and a move or removal can
  // change what they mean. The hidden path lets files leave the visible vault and come back.
  const names = [
    'a.md',
    'b.md',
    'x/a.md',
    'x/b.md',
    'x/y/c.md',
    'y/c.md',
    'd.canvas',
    'e.png',
    '.orvu/trash/a.md',
  ] as const;
  const pieces = [
    '[[a]]',
    '[[x/b|B]]',
    '![[e.png]]',
    '#t1',
    '#t2',
    '- [x] ',
    '\n',
    '\n## H\n',
    '"file": "x/a.md"',
    'text',
  ] as const;
  // The last head is broken YAML, so notes also pass between readable and unreadable properties.
  const heads = [
    '',
    '---\ntype: task\n---\n',
    '---\ntype: meeting\ntags: t3\nup: "[[c]]"\n---\n',
    '---\n[\n---\n',
  ] as const;
  const text = () => random.pick(heads) + Array.from({ length: 4 }, () => random.pick(pieces)).join(' ');
  const write = () => call('write', random.pick(names), text());
  // `write` stands three times to be drawn more often; otherwise the moves and removals would
  // leave little to work on. The last two steps go past the host.
  const steps = [
    write,
    write,
    write,
    () => call('movePath', random.pick(names), random.pick(names)),
    () => call('movePath', random.pick(['x', 'y', 'x/y']), random.pick(['x', 'y', 'z/x', 'x/y'])),
    () => call('trash', random.pick(names)),
    () => call('propSet', random.pick(names), random.pick(['type', 'tags']), random.pick(['task', 't1', 'note'])),
    () => put(random.pick(names), text()),
    () => files.remove(random.pick(names)),
  ] as const;
  // Takes the calling function as a parameter, so that both hosts get exactly the same questions.
  const answers = (ask: typeof call) => ({
    meta: ask('metaBatch', [...names]),
    links: ['a', 'x/a', 'b', 'c', 'e.png', 'y/c.md', 'd.canvas'].map((name) => ask('resolveTarget', name)),
    backlinks: names.map((name) => ask('backlinks', name)),
    ...Object.fromEntries(['tags', 'typeIndex', 'taskPaths'].map((method) => [method, ask(method)])),
    survey: ask('propertySurvey', 'tags', 9),
  });
  for (let round = 0; round < 400; round++) {
    // Random steps often ask for the impossible, such as moving a file that isn't there. That is
    // fine as long as the host refuses with one of its own codes; any other error, say a
    // TypeError, fails the test.
    try {
      random.pick(steps)();
    } catch (error) {
      expect(String(error)).toMatch(/ORVU_/);
    }
    // Most rounds go on without a comparison, so that several changes pile up before the index is
    // asked again.
    if (random.below(3) > 0) continue;
    // Steps that went past the host are known for certain only after a rescan, so the comparison
    // has to wait for it.
    await page.request('host.rescan', [false]);
    // The second host writes nothing, because it is given no texts, and knows only what the files
    // say now. The round in the message tells where the two parted.
    expect(answers(call), `round ${round}`).toEqual(answers(openVault({}, files).call));
  }
});

test('one property of a note changes, and everything knows at once', () => {
  const { call } = openVault({ 'a.md': '---\ntype: note # c\n---\n', 'b.md': '---\n- x\n---\n', 'c.png': '' });
  // The comment behind the value has to survive, as only the value is replaced. The three answers
  // below follow without a rescan.
  call('propSet', 'a.md', 'type', 'task');
  expect(call('readText', 'a.md')).toBe('---\ntype: task # c\n---\n');
  expect(call('typeIndex')).toEqual({ 'a.md': 'task' });
  expect(call('taskPaths')).toEqual(['a.md']);
  // Null takes the property away. It was the only one, so the whole block goes with its "---"
  // lines and the note ends up empty. Removing a key that isn't there is no error.
  call('propSet', 'a.md', 'type', null);
  call('propRemove', 'a.md', 'none');
  expect(call('readText', 'a.md')).toBe('');

  // Kept to show at the end that the refused edit left the file as it was.
  const hash = call('meta', 'b.md').hash;
  // A list at the top level has no place for a key, so the edit is refused instead of the block
  // being rewritten.
  expect(() => call('propSet', 'b.md', 'type', 'task')).toThrow(
    'ORVU_FM_UNSUPPORTED: cannot safely edit frontmatter of b.md: it does not consist of lines like "key: value"',
  );
  expect(() => call('propSet', 'c.png', 'type', 'task')).toThrow('ORVU_FM_UNSUPPORTED');
  expect(() => call('propSet', 'a.md', 'type', { a: 1 })).toThrow('ORVU_ERROR');
  expect(() => call('propSet', 'none.md', 'type', 'task')).toThrow('ORVU_NOT_FOUND');
  expect(call('meta', 'b.md').hash).toBe(hash);
});

// Both notes have the key, but `type: task` is one of the app's own values, so just the book
// counts, in `total` as well as in `paths`.
test('a survey of the reserved "type" finds only notes that use it for something of their own', () => {
  const { call } = openVault({ 'task.md': '---\ntype: task\n---\n', 'book.md': '---\ntype: book\n---\n' });
  expect(call('propertySurvey', 'type', 9)).toEqual({ total: 1, paths: ['book.md'] });
});

test('values that do not fit the declared properties are told with their line', () => {
  // Holds mistakes on purpose: the option 1 is a number, "nonsense" is no type, and "(" is no
  // valid pattern. The expectations below show each being read as something usable: the text "1",
  // the type text, and the default pattern.
  const schema = [
    'properties:',
    '  due: {type: date}',
    '  status: {type: select, options: [todo, 1], scopes: [{path: "Read*/**", options: [read]}]}',
    '  effort: {type: number, min: 0}',
    '  people: {type: links}',
    '  plain: {type: nonsense, readonly: true}',
    'inference: {date_pattern: "("}',
  ].join('\n');
  const note = '---\ndue: soon\nstatus: read\neffort: -1\npeople: {a: 1}\nplain: x\nother: 1\n---\n';
  const { call, put } = openVault({ '.orvu/properties.yaml': schema, 'a.md': note, 'Reading/x/b.md': note });
  expect(call('check', 'a.md')).toEqual([
    { message: 'due should be a date', line: 2 },
    { message: "status can't be read, only todo, 1", line: 3 },
    { message: 'effort should be at least 0', line: 4 },
    { message: 'people should be a list of links', line: 5 },
  ]);
  // The scope fits this path, "Read*" taking "Reading" and "**" the rest, and it allows "read".
  // One message of the four falls away.
  expect(call('check', 'Reading/x/b.md')).toHaveLength(3);
  expect(call('schema')).toMatchObject({
    properties: { plain: { type: 'text', readonly: true }, status: { options: ['todo', '1'] } },
    inference: { date_pattern: '^\\d{4}-\\d{2}-\\d{2}$' },
  });
  // `completed` is empty because neither declared status is one of the usual finished ones, while
  // the undeclared `priority` keeps its default values.
  expect(call('taskVocabulary')).toMatchObject({
    status: ['todo', '1'],
    completed: [],
    priority: ['low', 'medium', 'high', 'urgent'],
  });
  // A schema that can't be read counts as none: the default vocabulary returns, and a note with
  // values of its own gets no messages.
  put('.orvu/properties.yaml', 'properties: [');
  expect(call('taskVocabulary').completed).toEqual(['done', 'cancelled']);
  put('own.md', '---\nstatus: draft\npriority: 1\ndue: soon\n---\n');
  expect(call('check', 'own.md')).toEqual([]);
});

test('designs and page looks follow what was chosen for a folder or a page', () => {
  const { call } = openVault({
    'design/system.css': '',
    'design/assets/a.png': '',
    'Home/plain/GUIDELINES.md': '',
    '.orvu/preferences.json': '{"designSystem": "design"}',
    '.orvu/explorer.json':
      '{"folderDesign": {"Home": "plain"}, "pageStyle": {"a.md": {"font": "serif", "width": "full"}}}',
  });
  const design = {
    name: 'design',
    dir: 'design',
    css: 'design/system.css',
    js: null,
    guidelines: null,
    assets: 'design/assets',
  };
  expect(call('designSystems')).toEqual([expect.objectContaining({ name: 'plain' }), design]);
  // No folder of this path has a design chosen, so the one from the preferences applies. The name
  // "constructor" checks that a lookup doesn't stumble on what objects inherit.
  expect(call('designSystemFor', 'x/constructor')).toEqual(design);
  // The choice for "Home" also holds for folders further down.
  expect(call('designSystemFor', 'Home/a/b.html').name).toBe('plain');
  expect(call('pageLook', 'a.md')).toEqual({
    attrs: [
      ['data-font', 'serif'],
      ['data-width', 'full'],
    ],
  });
  expect(call('pageLook', 'constructor')).toBeNull();
});

test('any title leaves the properties of a template readable', () => {
  const { call } = openVault();
  // Breaks YAML in several ways at once if put in bare: "@" can't begin a plain value, ": " would
  // start a mapping, " #" a comment, and each kind of quote would end a string of its kind.
  const title = `@Re: "it's" #2`;
  // Has the title bare, in double quotes, in single quotes and in the body, because each place
  // needs different escaping, and the body none.
  const template = `---\na: {{title}}\r\nb: "{{title}}"\nc:\n  - '{{title}}'\n---\nd: {{title}}`;
  call('write', 'a.md', call('expandTemplate', template, title));
  const text = { t: 'text', v: title };
  expect(call('meta', 'a.md').frontmatter).toEqual({ a: text, b: text, c: { t: 'list', v: [text] } });
  expect(call('readText', 'a.md')).toContain(`---\nd: ${title}`);
});

test('a template gets the title and the present moment', () => {
  // Months count from 0, so 9 is October. The single digits check the padding with zeros, and a
  // date in local time keeps the result the same in every time zone.
  vi.useFakeTimers({ now: new Date(2026, 9, 4, 7, 5) });
  const { call } = openVault();
  // "$&" would insert the matched text if the title were used as a plain replacement string; here
  // it must come out literally. Blanks inside the braces are allowed, and an unknown name stays as
  // written.
  expect(call('expandTemplate', '{{title}} {{ date }}T{{time}} {{other}}', "$& It's")).toBe(
    "$& It's 2026-10-04T07:05 {{other}}",
  );
  vi.useRealTimers();
});
