/*
 * Checks what becomes of a note's rendered HTML on its way into the page: links to vault files
 * turn into served addresses, pictures from the web into plain links, and scripts and handlers are
 * dropped. `rewriteAssetLinks` is tried alone on text, the other cases go through all the steps of
 * `hostHtml`. The vault settings are set once, before the first test.
 */
import { beforeAll, expect, test } from 'vitest';
import { host } from '../../tests/support/pageHost';
import { hostHtml, rewriteAssetLinks } from './hostHtml';
import { setVaultSettings } from './vaultSettings';

beforeAll(() => setVaultSettings(host.initOptions()));

// A path is decoded and then encoded anew: "&amp;" becomes "&" and comes out as "%26". A lone "%"
// can't be decoded, so that link stays as it was.
test.each([
  [
    'of a picture become addresses',
    '<img src="orvu://asset/a/plan%20%232.png">',
    '<img src="http://assets.test/vault/a/plan%20%232.png">',
  ],
  [
    'may have a name with "&" and stand behind a ">"',
    '<a title="a > b" href="orvu://asset/Tom%20&amp;%20Mira.pdf">',
    '<a title="a > b" href="http://assets.test/vault/Tom%20%26%20Mira.pdf">',
  ],
  ['with a stray "%" stay', '<img src="orvu://asset/100%.png">', '<img src="orvu://asset/100%.png">'],
  ['that a note only writes about stay', '<p>src="orvu://asset/a.png"</p>', '<p>src="orvu://asset/a.png"</p>'],
  ['are no links to notes', '<a href="orvu://note/Tea.md">', '<a href="orvu://note/Tea.md">'],
])('links to files %s', (_, rendered, expected) => {
  expect(rewriteAssetLinks(rendered)).toBe(expected);
});

// Without an alt text the link is named after the picture's site. A picture that stands in a link
// already leaves that link its own address.
test.each([
  ['<img src="https://b.example/a.png" alt="A shed">', 'picture on the web: A shed', 'https://b.example/a.png'],
  ["<IMG src='//b.example/a.png'>", 'picture on the web: b.example', 'https://b.example/a.png'],
  ['<a href="https://c.example/"><img src="https://b.example/a.png" alt="Badge"></a>', 'Badge', 'https://c.example/'],
])('the picture from the web in %s is a link, and never asked for', (rendered, text, address) => {
  const { body } = new DOMParser().parseFromString(hostHtml(rendered), 'text/html');
  expect([body.querySelector('img'), body.textContent, body.querySelector('a')?.href]).toEqual([null, text, address]);
});

// From "Garden", one ".." leads to the top of the vault and a second would leave it, so that link
// stays as written. A leading "/" starts at the top. The query is no part of the file's name and
// is kept behind the address.
test.each([
  ['../attachments/plan%20%232.png', 'http://assets.test/vault/attachments/plan%20%232.png'],
  ['bed &amp; shed.webp?v=2', 'http://assets.test/vault/Garden/bed%20%26%20shed.webp?v=2'],
  ['/leaf.svg', 'http://assets.test/vault/leaf.svg'],
  ['../../outside.png', '../../outside.png'],
])('HTML in a note finds the picture %s from its folder on', (src, address) => {
  // Single quotes go in and double ones come out. The search for relative links knows only double
  // quotes, so it has to run after the attributes are written anew.
  expect(hostHtml(`<img src='${src}'>`, 'Garden/Plot.md')).toBe(`<img src="${address}">`);
});

test('nothing in a rendered note runs', () => {
  const html = hostHtml('<p onclick="x()">Tea<script>x()</script><img src="orvu://asset/tea.png" onerror="x()"></p>');
  expect(html).toBe('<p>Tea<img src="http://assets.test/vault/tea.png"></p>');
});
