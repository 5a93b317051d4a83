import { beforeAll, beforeEach, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { sourceHash } from '../../host/core/diagrams/drawingCache';
import { toast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { chooseFile } from '../../src/state/fileChooser';
import { attacks, disguised, picture } from '../support/scriptPayloads';
import { openText, startPage, tap, typeAtStart } from '../support/testPage';

/** Elements whose scripts have run. */
const ran: Element[] = [];
/** Where the page would have gone. */
const left: (string | null)[] = [];

beforeAll(() => {
  Object.assign(window, { attacked: (element: Element) => ran.push(element) });
  navigation.addEventListener('navigate', (event) => {
    left.push(event.destination.url);
    event.preventDefault();
  });
  startPage();
});

beforeEach(() => {
  host.reset();
  ran.length = 0;
  left.length = 0;
});

const all = [...attacks, ...disguised];
const each = (write: (html: string) => string) => all.map(write).join('\n\n');
const fence = (word: string, text: string) => `\`\`\`${word}\n${text}\n\`\`\``;

/** Shows the same attacks where nothing holds them back. Once these have run, all others would have run as well. */
async function othersThatRan(): Promise<readonly string[]> {
  const unguarded = document.body.appendChild(document.createElement('div'));
  unguarded.innerHTML = attacks.join('');
  const isUnguarded = (element: Element) => unguarded.contains(element);
  await expect.poll(() => new Set(ran.filter(isUnguarded)).size).toBe(attacks.length);
  const others = ran.splice(0).filter((element) => !isUnguarded(element));
  unguarded.remove();
  return others.map(({ outerHTML }) => outerHTML);
}

const drawing = '<svg xmlns="http://www.w3.org/2000/svg"><image href="x" onerror="attacked(this)"/></svg>';

const markdown = (html: string) => `# ${html}

> [!${html}] ${html}

> [!tip] ${html}

| ${html} |
| --- |
| ${html} |

![${html}](x.png) ![[x.png|${html}]] [[x|${html}]] [[${html}]] [${html}](https://a.example/ "${html}") $${html}$ a[^1]

$$${html}$$

${fence(html, html)}`;

function charts(html: string): string {
  const text = JSON.stringify(html);
  const chart = (source: string) => fence('chart', `type: bar\ntitle: ${text}\nsource: ${source}\nx: ${text}\ny: [b]`);
  return [`{ values: [{ ${text}: ${text}, b: 1 }] }`, '{ file: O.csv }', `{ file: ${text} }`].map(chart).join('\n\n');
}

test.each<[string, string, Readonly<Record<string, string>>?]>([
  ['HTML', each((html) => html)],
  ['components', each((html) => `<orvu-card>${html}</orvu-card>\n\n- <orvu-card>${html}</orvu-card>`)],
  ['Markdown', each(markdown)],
  ['charts', each(charts), { 'O.csv': `"${picture}",b\n"${picture}",1` }],
  ['embedded notes', '![[O]]\n\na ![[O]]', { 'O.md': `${markdown(picture)}\n\n${each((html) => html)}` }],
  ['embedded pages', '![[O.html]]', { 'O.html': `<body onpageshow=attacked(this)>${all.join('')}` }],
  ['embedded drawings', '![[O.svg]]', { 'O.svg': drawing }],
  [
    'kept diagrams',
    fence('mermaid', 'pie'),
    { [`.orvu/cache/diagrams/${sourceHash('pie')}.json`]: JSON.stringify({ light: drawing, dark: drawing }) },
  ],
])('nothing runs that comes in %s', async (_, text, files = {}) => {
  // The whole note is drawn.
  await page.viewport(390, 9000);
  onTestFinished(() => page.viewport(390, 844));
  for (const [path, content] of Object.entries(files)) host.files.write(path, content);
  host.files.write('N.md', `---\n${all.map((html) => `${html}: ${html}`).join('\n')}\n---\n${text}\n\nThe end`);
  for (const editable of [false, true]) {
    orvuContent.mount({ path: 'N.md', surface: 'markdown', editable, view: null });
    await expect.element(page.getByText('The end').last()).toBeInTheDocument();
    expect(await othersThatRan()).toEqual([]);
  }
  await userEvent.click(page.getByText('The end').last());
  await userEvent.keyboard('{Control>}a{/Control}');
  expect(await othersThatRan()).toEqual([]);
});

const links = (address: string) => `[A link between words](${address})

| a |
| --- |
| [A link in a table](${address}) |

<orvu-card><a href="${address}">A link in a component</a></orvu-card>

<orvu-card><form><input type="hidden" name="cmTile"><a href="${address}">A link in a form</a></form></orvu-card>

<orvu-card><svg viewBox="0 0 300 20"><a href="${address}"><text y="15">A link in a drawing</text></a></svg></orvu-card>`;
const last = 'https://last.example/';
/** Each test embeds a file of its own: what is known of the last one may still be shown for a moment. */
let linkTests = 0;

test.each([
  ['https://a.example/', 10],
  ['javascript:attacked(document.body)', 0],
  ['java&Tab;script:attacked(document.body)', 0],
  ['page.html', 0],
])('links to %s open %i times, and never in place of the app', async (address, times) => {
  linkTests += 1;
  host.files.write(`Links ${linkTests}.md`, links(address));
  host.files.write('N.md', `${links(address)}\n\n![[Links ${linkTests}]]\n\n[A link to the last address](${last})`);
  orvuContent.mount({ path: 'N.md', surface: 'markdown', editable: false, view: null });
  const shown = page.getByText(/^A link/);
  await expect.poll(() => shown.elements().length).toBe(11);
  for (const link of shown.elements()) await tap(link);
  const opened = () => host.events.all.filter(({ name }) => name === 'navigate').map(({ payload }) => payload);
  await expect.poll(opened).toContainEqual({ target: last, kind: 'web' });
  expect(opened()).toEqual([...Array(times).fill(address), last].map((target) => ({ target, kind: 'web' })));
  expect(left).toEqual([]);
  expect(ran).toEqual([]);
});

test('a link that nobody opens leaves the app where it is', () => {
  const link = document.body.appendChild(document.createElement('a'));
  link.href = 'https://a.example/';
  link.click();
  link.remove();
  expect(left).toEqual([]);
});

test('names and titles are shown as they are written', async () => {
  host.files.write(`${picture}/${picture}.md`, '');
  const known = { title: picture, description: picture, iconPath: `"${picture}`, cardPath: `"${picture}` };
  host.files.write('.orvu/link-previews.json', JSON.stringify({ 'https://known.example/': known }));
  host.files.write('N.md', 'a\n\nhttps://known.example/');
  await openText('N.md');
  await expect.element(page.getByText(picture)).toBeVisible();
  await typeAtStart('[[[[img');
  await expect.element(page.getByRole('option').getByText(picture).first()).toBeVisible();
  void chooseFile('path');
  await expect.element(page.getByRole('dialog').getByText(picture).first()).toBeVisible();
  toast(picture);
  await expect.element(page.getByRole('status').getByText(picture)).toBeVisible();
  expect(await othersThatRan()).toEqual([]);
});

test('a note covers nothing of the app, and changes none of its icons', async () => {
  const cover = '<orvu-card><div class="orvu-scrim"><a href="https://a.example/">Sign in</a></div></orvu-card>';
  const icon = '<orvu-card><svg><symbol id="orvu-lu-copy"></symbol></svg></orvu-card>';
  host.files.write('N.md', `a\n\n${cover}\n\n- ${cover}\n\n${icon}\n\n${fence('', 'a')}`);
  await openText('N.md');
  await expect.poll(() => document.querySelectorAll('.orvu-scrim').length).toBe(2);
  expect(document.elementsFromPoint(200, 800).filter((element) => element.matches('.orvu-scrim'))).toEqual([]);
  expect(document.querySelector('#orvu-lu-copy')?.closest('#surface')).toBeNull();
});
