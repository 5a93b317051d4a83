import { once } from 'node:events';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { type Browser, chromium, type Page } from 'playwright';
import { createBuilder } from 'vite';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { findBrowser } from './browser.mjs';

// The built script of the page components, on a small site below /docs/.

const files = new Map<string, string>();
const posts: { readonly path: string; readonly body: string; readonly response: ServerResponse }[] = [];
const server = createServer(async (request, response) => {
  const { url: path = '', method } = request;
  const type = path.endsWith('.js') ? 'text/javascript' : 'text/html';
  if (method === 'POST') posts.push({ path, body: await text(request), response });
  else
    response.writeHead(files.has(path) ? 200 : 404, { 'Content-Type': `${type}; charset=utf-8` }).end(files.get(path));
});
let browser: Browser;
let page: Page;
let site: string;
let errors: Error[];

beforeAll(async () => {
  const builder = await createBuilder({
    logLevel: 'silent',
    environments: { components: { build: { write: false } } },
  });
  const built = await builder.build(builder.environments.components ?? expect.unreachable());
  files.set('/docs/_assets/components.js', 'output' in built ? built.output[0].code : '');
  await once(server.listen(0, '127.0.0.1'), 'listening');
  site = `http://127.0.0.1:${(server.address() as AddressInfo).port}/docs/`;
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterEach(async () => {
  await page.close();
  posts.length = 0;
  files.delete('/docs/_orvu/search.json');
  expect(errors).toEqual([]);
});

afterAll(async () => {
  await browser.close();
  server.close();
});

/** Opens a page deep in the site. It links the script twice: without deferring it, and as a module. */
async function open(body: string): Promise<void> {
  const src = 'src="../_assets/components.js"';
  files.set('/docs/deep/page', `<!doctype html><script ${src}></script><script type="module" ${src}></script>${body}`);
  page = await browser.newPage();
  errors = [];
  page.on('pageerror', (error) => errors.push(error));
  await page.goto(`${site}deep/page`);
}

const eventually = <Value>(read: () => Value) => expect.poll(read);
const status = () => page.locator('[data-orvu-role="status"]').textContent();
const search = (query: string) => page.getByRole('searchbox').fill(query);
const setIndex = (index: unknown) => files.set('/docs/_orvu/search.json', JSON.stringify(index));
const addresses = async () => Promise.all((await page.locator('li a').all()).map((link) => link.getAttribute('href')));

test('a search lists titles first, up to its limit', async () => {
  const docs = [
    { p: 'soup', t: 'Soup', x: 'with beans' },
    { p: 'a/beans', t: 'Beans', d: 'Climb' },
    { p: 'stew', d: 'Beans again' },
    { p: 'pear', t: 'Pear' },
  ];
  setIndex({ v: 1, docs, more: true });
  await open('<orvu-search limit="2"><a href="all">All pages</a></orvu-search>');
  await search(' BEANS');
  await eventually(status).toBe('3 pages match, showing 2. The index is truncated, so some pages are not searchable.');
  expect(await addresses()).toEqual([`${site}a/beans`, `${site}soup`]);
  await search('kale');
  expect(await status()).toBe('No pages match "kale".');
  await page.keyboard.press('Escape');
  expect(await page.locator('orvu-search').textContent()).toBe('All pages');
});

test.each([
  ['missing', undefined, /^Search is unavailable — HTTP 404\.$/],
  ['no JSON', '{"v":', /^Search is unavailable — .*JSON/],
  ['of another format', '{"v":2}', /^Search is unavailable — index format 2, expected 1\.$/],
])('an index that is %s is told of, and tried again', async (_, index, told) => {
  if (index) files.set('/docs/_orvu/search.json', index);
  await open('<orvu-search></orvu-search>');
  await search('pe');
  await eventually(() => page.getByRole('alert').textContent()).toMatch(told);
  setIndex({ v: 1, docs: [{ t: 'Pear' }] });
  await eventually(() => page.keyboard.type(' ').then(status)).toBe('1 page matches.');
});

test('a hostile index gives only text, and links into the site', async () => {
  const t = '<img src=x onerror=boom()>';
  setIndex({ v: 1, docs: [null, 7, { t: {} }, { p: 'javascript:boom()', t }, { p: 'Re:beans', t }] });
  await open('<orvu-search src="../_orvu/search.json"></orvu-search>');
  await search('img');
  await eventually(addresses).toEqual([`${site}javascript:boom()`, `${site}Re:beans`]);
  expect(await page.locator('li').allTextContents()).toEqual([t, t]);
});

const fields = '<input name="reset" required><button>Send</button><button name="copy" value="me">Copy me</button>';

async function send(): Promise<ServerResponse> {
  await page.getByRole('textbox').fill('rain & sun');
  await page.getByText('Send', { exact: true }).click();
  await eventually(() => posts.length).toBe(1);
  return posts[0]?.response ?? expect.unreachable();
}

test('a form is checked, sent once, and emptied when the server has it', async () => {
  await open(`<orvu-form name="say hello">${fields}</orvu-form>`);
  await page.getByText('Send').click();
  expect(await page.locator('input:focus[aria-invalid="true"] + [data-orvu-role="field-error"]').count()).toBe(1);
  const response = await send();
  await page.getByText('Copy me').click();
  expect([await status(), await page.locator('[data-orvu-role="field-error"]').count()]).toEqual(['Sending…', 0]);
  response.end();
  await eventually(status).toBe('Thank you — your message was sent.');
  expect(posts.map(({ path, body }) => [path, body])).toEqual([['/docs/_orvu/form/say%20hello', 'reset=rain+%26+sun']]);
  expect(await page.getByRole('textbox').inputValue()).toBe('');
});

test.each([
  [404, 'This form is not accepting messages yet (404). Nothing was sent.'],
  [422, 'The server could not read this submission (422). Nothing was sent.'],
  [429, 'Too many messages have been sent from here just now. Please try again in a minute.'],
  [500, 'The message could not be sent (error 500). Nothing was sent.'],
  [null, 'Could not reach the server. Check your connection and try again.'],
])('what was typed stays when the server answers %s', async (code, told) => {
  await open(`<orvu-form><form action="inbox">${fields}</form></orvu-form>`);
  const response = await send();
  if (code) response.writeHead(code).end();
  // With no byte of an answer, Chromium would send the message again by itself.
  else response.socket?.end('HTTP/1.1 200 OK\r\nContent-Length: 1\r\nContent-Length: 2\r\n\r\n');
  await eventually(status).toBe(told);
  expect(await page.getByRole('textbox').inputValue()).toBe('rain & sun');
  expect(await page.locator(':disabled').count()).toBe(0);
});

test('a redirect leads to the page that thanks', async () => {
  files.set('/docs/thanks', 'Thanks');
  await open(`<orvu-form name="hello"><form>${fields}</form></orvu-form>`);
  (await send()).writeHead(303, { Location: '/docs/thanks' }).end();
  await eventually(() => page.url()).toBe(`${site}thanks`);
});

test('a form without an address says so', async () => {
  await open('<orvu-form><button>Send</button></orvu-form>');
  await page.getByText('Send').click();
  expect(await status()).toBe('This form has no address to send to.');
});
