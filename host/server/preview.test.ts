import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { createServer, type IncomingHttpHeaders, type IncomingMessage, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, type BrowserContext, chromium, type Frame, type Page } from 'playwright';
import { build } from 'vite';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { findBrowser } from '../../scripts/browser.mjs';
import { sharedFolderFiles } from '../../tests/support/sharedFolderFiles';
import { openPreview } from './preview';
import { previewKeys } from './previewKeys';

/** A page that uses the bridge as the real one does. */
const pageScript = `
  const answers = new Map();
  let token;
  window.__orvuResolve = (id, ok, result) => answers.get(id)([ok, JSON.parse(result)]);
  window.pushed = [];
  window.live = [];
  window.orvuContent = {
    applyWatchEvents: (events) => pushed.push(...events.map(({ path }) => path)),
    liveEvent: ({ type, state }) => live.push(state ?? type),
  };
  window.call = (method, ...args) => JSON.parse(orvuHost.call(token, method, JSON.stringify(args)));
  window.ask = (method, ...args) => new Promise((resolve) => {
    answers.set(answers.size, resolve);
    orvuHost.request(token, answers.size - 1, method, JSON.stringify(args));
  });
  window.ready = fetch('./host/session' + location.search).then((answer) => answer.json()).then((options) => {
    token = options.bridgeToken;
    return options;
  });
`;

const appFile = (name: string) => fileURLToPath(new URL(`../app/${name}`, import.meta.url));
const place = mkdtempSync(join(tmpdir(), 'orvu-preview-'));
const vault = join(place, 'vault');
const project = join(place, 'project');
const secret = '0123456789abcdef'.repeat(2);
let port: number;
/** With the key. */
let address: string;
let close: () => void;
let browser: Browser;

beforeAll(async () => {
  for (const folder of [vault, join(project, 'dist')]) mkdirSync(folder, { recursive: true });
  writeFileSync(
    join(project, 'dist/content.html'),
    readFileSync(fileURLToPath(new URL('../../static/content.html', import.meta.url))),
  );
  writeFileSync(join(project, 'dist/content.js'), pageScript);
  await build({
    configFile: false,
    logLevel: 'error',
    build: {
      outDir: join(project, 'dist-host/app'),
      rolldownOptions: {
        input: { bridge: appFile('bridge.ts'), frames: 'frames' },
        output: { entryFileNames: '[name].js' },
      },
    },
    plugins: [
      {
        name: 'frames',
        resolveId: (id) => (id === 'frames' ? id : null),
        load: (id) =>
          id === 'frames'
            ? `import * as frames from '${appFile('framedPage.ts')}';
               import * as dialogs from '${appFile('../../src/shared/dialog/dialogState.ts')}';
               Object.assign(window, frames, dialogs);
               frames.startKeepingFocus();`
            : null,
      },
    ],
  });
  await openServer(4700, 500);
  browser = await chromium.launch({ executablePath: findBrowser() });
});

afterAll(async () => {
  await browser?.close();
  close?.();
  rmSync(place, { recursive: true });
});

async function openServer(from: number, tries = 1): Promise<void> {
  const preview = await openPreview({ folder: vault, project, port: from, tries, secret });
  if (!preview) throw new Error('no free port');
  ({ port, address, close } = preview);
}

async function openPage(context?: BrowserContext, at = address, query = ''): Promise<Page> {
  const page = await (context ?? browser).newPage();
  await page.goto(`${at}content.html${query}`);
  await page.evaluate('ready');
  return page;
}

interface Answer {
  readonly status: number | undefined;
  readonly headers: IncomingHttpHeaders;
  readonly body: string;
}

/** Asks as any program could, with whatever headers. An address that doesn't begin with "/" or a scheme gets the key. */
async function ask(asked: string, headers: Record<string, string> = {}, body?: object): Promise<Answer> {
  const response = await answerOf(asked, headers, body);
  const chunks = await response.toArray();
  return { status: response.statusCode, headers: response.headers, body: Buffer.concat(chunks).toString('latin1') };
}

function answerOf(asked: string, headers: Record<string, string>, body?: object): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    request(new URL(asked, address), { method: body ? 'POST' : 'GET', headers }, resolve)
      .on('error', reject)
      .end(body && JSON.stringify(body));
  });
}

test('a page works with the files of a folder', async () => {
  const page = await openPage();
  const long = 'ü'.repeat(60_000);
  expect(await page.evaluate(`call('write', 'long.md', 'ü'.repeat(60000)).ok.hash`)).toHaveLength(64);
  expect(readFileSync(join(vault, 'long.md'), 'utf8')).toBe(long);
  expect(await page.evaluate(`call('nothing')`)).toEqual({ err: 'ORVU_ERROR: nothing is not a method of this host' });
  expect(await page.evaluate(`ask('host.rescan', false)`)).toEqual([true, null]);
  expect(await page.evaluate(`ask('host.openExternal', 'javascript:alert(1)')`)).toEqual([false, expect.any(String)]);

  writeFileSync(join(vault, 'outside.md'), 'x');
  await expect.poll(() => page.evaluate('pushed'), { interval: 20 }).toContain('outside.md');
});

test('the browser does what the host cannot', async () => {
  const page = await openPage();
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  // The page puts an object of its own in the clipboard's place.
  await page.evaluate(`Object.defineProperty(navigator, 'clipboard', { value: null })`);
  expect(await page.evaluate(`ask('host.copyText', 'copied')`)).toEqual([true, null]);
  expect(await page.evaluate(`ask('host.readClipboardText')`)).toEqual([true, 'copied']);

  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.evaluate(`ask('host.saveFile', '.csv', 'text/csv', 'a,b')`),
  ]);
  expect(download.suggestedFilename()).toBe('Untitled.csv');
  expect(readFileSync(await download.path(), 'utf8')).toBe('a,b');

  writeFileSync(join(vault, 'picture.png'), 'bytes');
  const [chooser, picked] = [page.waitForEvent('filechooser'), page.evaluate(`ask('host.pickImage')`)];
  await (await chooser).setFiles(join(vault, 'picture.png'));
  expect(await picked).toEqual([true, '/picked/1/picture.png']);
  expect(await page.evaluate(`call('host.readPickedFile', '/picked/1/picture.png')`)).toEqual({ ok: btoa('bytes') });
  expect(await page.evaluate(`call('host.readPickedFile', '/vault/picture.png')`)).toHaveProperty('err');

  const board = '<html><head></head><body><svg width="20" height="10"><rect width="20" height="10" fill="#f00"/></svg>';
  writeFileSync(join(vault, 'board.html'), board);
  expect(await page.evaluate(`ask('host.shot', 'board.html', 'out/board.png', 40, 20)`)).toEqual([
    true,
    'out/board.png',
  ]);
  const colour = `createImageBitmap(new Blob([Uint8Array.from(atob(call('read', 'out/board.png').ok), (c) => c.charCodeAt())]))
    .then((image) => {
      const canvas = new OffscreenCanvas(image.width, image.height).getContext('2d');
      canvas.drawImage(image, 0, 0);
      return [image.width, image.height, ...canvas.getImageData(39, 19, 1, 1).data];
    })`;
  expect(await page.evaluate(colour)).toEqual([40, 20, 255, 0, 0, 255]);
});

test('of a long answer only what has changed is sent again', async () => {
  const page = await openPage();
  const read = async (text: string) => {
    writeFileSync(join(vault, 'book.md'), text);
    expect(await page.evaluate(`call('readText', 'book.md').ok`)).toBe(text);
    return page.evaluate(
      `performance.getEntriesByName(new URL('./host/call', location.href).href).at(-1).decodedBodySize`,
    );
  };
  const chapter = 'ü'.repeat(100_000);
  expect(await read(`${chapter}😀${chapter}`)).toBeGreaterThan(400_000);
  // The two faces begin with the same half of a sign.
  expect(await read(`${chapter}😁${chapter}`)).toBe(4);
  expect(await read(`${chapter}${chapter}`)).toBe(0);
  expect(await read(`${chapter}${chapter}${chapter}`)).toBe(200_000);
});

test.each([
  ['a short text', 'short.md', 'last words'],
  ['a text longer than browsers promise to send', 'long.md', 'last words '.repeat(20_000)],
])('%s arrives when it is saved while the page goes away', async (_, path, text) => {
  const page = await openPage();
  await page.evaluate(`addEventListener('pagehide', () => call('write', '${path}', '${text}'))`);
  await page.goto('about:blank');
  await expect.poll(() => readFileSync(join(vault, path), 'utf8')).toBe(text);
});

test('a board arrives, too, which first needs its layout', async () => {
  const page = await openPage();
  const save = `call('write', 'last.canvas', call('canvasFormat', '{"nodes":[{"id":"a"}],"edges":[]}').ok)`;
  await page.evaluate(`addEventListener('pagehide', () => ${save})`);
  await page.goto('about:blank');
  const saved = () => readFileSync(join(vault, 'last.canvas'), 'utf8');
  await expect.poll(saved).toBe('{\n\t"nodes":[\n\t\t{"id":"a"}\n\t],\n\t"edges":[]\n}');
});

test('what stands in a cell or a property arrives, too, when it is stored while the page goes away', async () => {
  const page = await openPage();
  writeFileSync(join(vault, 'left.csv'), 'old,b');
  writeFileSync(join(vault, 'left.md'), '---\nrole: old\n---\n');
  await page.evaluate(`addEventListener('pagehide', () => {
    call('sheetSetMany', 'left.csv', tab.name, [{ row: 0, col: 0, text: 'new' }], null);
    call('propSet', 'left.md', 'role', 'new');
  });
  [window.tab] = call('sheet', 'left.csv').ok.tabs;`);
  await page.goto('about:blank');
  const texts = () => ['left.csv', 'left.md'].map((name) => readFileSync(join(vault, name), 'utf8'));
  await expect.poll(texts).toEqual(['new,b', '---\nrole: new\n---\n']);
});

test('the last text of a page never replaces what it has not seen', async () => {
  const page = await openPage();
  await page.evaluate(`
    const { hash } = call('write', 'both.md', 'old').ok;
    addEventListener('pagehide', () => call('write', 'both.md', 'mine', hash));
  `);
  writeFileSync(join(vault, 'both.md'), 'theirs');
  await page.goto('about:blank');
  const copy = () => readdirSync(vault).find((name) => name.startsWith('both.conflict'));
  await expect.poll(copy).toBeDefined();
  expect(readFileSync(join(vault, copy() ?? ''), 'utf8')).toBe('mine');
  expect(readFileSync(join(vault, 'both.md'), 'utf8')).toBe('theirs');
});

test('a page that goes away is told when its last text has nowhere to go', async () => {
  const other = await openPreview({ folder: vault, project, port: port + 2, tries: 500, secret });
  const page = await openPage(undefined, other?.address);
  await page.evaluate(`ask('exists', 'none')`);
  other?.close();
  const lastWrite = () => page.evaluate(`dispatchEvent(new Event('beforeunload')), call('write', 'lost.md', 'x')`);
  await expect.poll(lastWrite).toEqual({ err: expect.stringContaining('the preview does not answer') });
});

test('a page that goes away counts on no file that it could not write before', async () => {
  const page = await openPage();
  writeFileSync(join(vault, 'file'), '');
  await page.evaluate(`
    call('write', 'file/a.md', 'text');
    addEventListener('pagehide', () => {
      localStorage.last = JSON.stringify(['file/a.md', 'b.md'].map((path) => 'ok' in call('write', path, 'text')));
    });
  `);
  await page.reload();
  expect(await page.evaluate('JSON.parse(localStorage.last)')).toEqual([false, true]);
});

test('more windows than a browser has connections work side by side', async () => {
  const context = await browser.newContext();
  const pages = await Promise.all(Array.from({ length: 7 }, () => openPage(context)));
  const answers = await Promise.all(pages.map((page) => page.evaluate(`ask('exists', 'none')`)));
  expect(answers).toEqual(pages.map(() => [true, false]));
  await context.close();
});

test('after a break the page gets what it missed, in order and once', async () => {
  const page = await openPage();
  await page.evaluate(`
    const Socket = WebSocket;
    window.WebSocket = class extends Socket { constructor(address) { super(address); window.socket = this; } };
    window.order = [];
    const asked = (path) => ask('exists', path).then(() => order.push(path));
    asked('first').then(() => {
      socket.close();
      asked('second');
      asked('third');
    });
  `);
  await expect.poll(() => page.evaluate('order')).toEqual(['first', 'second', 'third']);
});

test('a page whose connection breaks is told so, and the others see it leave', async () => {
  const folder = join(place, 'shared vault');
  for (const [path, text] of sharedFolderFiles) {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), text);
  }
  const other = await openPreview({ folder, project, port: port + 2, tries: 500, secret });
  onTestFinished(() => other?.close());
  const first = await openPage(undefined, other?.address, '?as=first');
  const second = await openPage(undefined, other?.address, '?as=second');
  await first.evaluate(`ask('host.liveStatus')`);
  await second.evaluate(`
    window.WebSocket = class extends WebSocket { constructor(address) { super(address); window.socket = this; } };
    ask('host.liveStatus');
  `);
  await expect.poll(() => second.evaluate('live')).toEqual(['joined']);
  await second.evaluate('socket.close()');
  await expect.poll(() => second.evaluate('live')).toEqual(['joined', 'stopped', 'connecting']);
  await second.evaluate(`ask('host.liveStatus')`);
  await second.close();
  await expect.poll(() => first.evaluate('live')).toEqual(['joined', 'joined', 'left', 'joined', 'left']);
});

test('a page goes on with a server that was started anew, and hears what it missed', async () => {
  const page = await openPage();
  await page.evaluate(`ask('exists', 'none')`);
  close();
  expect(await page.evaluate(`call('exists', 'none')`)).toEqual({ err: expect.stringContaining('does not answer') });
  writeFileSync(join(vault, 'meanwhile.md'), 'x');
  await openServer(port);
  expect(await page.evaluate(`call('readText', 'meanwhile.md')`)).toEqual({ ok: 'x' });
  await expect.poll(() => page.evaluate('pushed')).toContain('meanwhile.md');
  expect(await page.evaluate(`ask('exists', 'meanwhile.md')`)).toEqual([true, true]);
});

test.each([
  ['another site', 'host/session', { 'sec-fetch-site': 'cross-site' }, 403],
  ['a page of the vault', 'host/session', { 'sec-fetch-site': 'same-site' }, 403],
  ['a page from elsewhere in an old browser', 'host/session', { origin: 'http://elsewhere.example' }, 403],
  ['a name that was pointed here', 'host/session', { host: 'elsewhere.example' }, 302],
  ['the address bar', 'host/session', { 'sec-fetch-site': 'none' }, 200],
])('%s asks the host and is let in only where it may', async (_, path, headers, status) => {
  expect((await ask(path, headers)).status).toBe(status);
});

test('no address that a page asks for stops the server', async () => {
  const headers = { connection: 'Upgrade', upgrade: 'websocket' };
  const answer = await new Promise<IncomingMessage>((resolve) => request({ port, path: '//', headers }, resolve).end());
  expect(answer.statusCode).toBe(403);
});

test('nothing but the key lets anybody in', async () => {
  const { assetOrigin, bundleOrigin } = JSON.parse((await ask('host/session')).body);
  writeFileSync(join(vault, 'diary.md'), 'secret');
  const { app, files, pages } = previewKeys(secret, port);
  expect([address, `${bundleOrigin}/`]).toEqual(Array(2).fill(`http://localhost:${port}/${app}/`));
  const status = async (path: string, cookie = '') => (await ask(path, { cookie })).status;
  for (const key of [secret, files, pages, app.toUpperCase(), previewKeys(secret, port + 1).app]) {
    expect(await status(`/${key}/host/session`), key).toBe(403);
    expect(await status('/host/session', `orvu-preview-${port}=${key}`), key).toBe(403);
  }
  expect(await status('/content.html')).toBe(403);
  expect(await status(`${assetOrigin}/vault/diary.md`)).toBe(200);
  for (const key of [secret, app]) {
    expect(await status(`${assetOrigin.replace(files, key)}/vault/diary.md`), key).toBe(403);
  }
});

test('another program whose page is opened in the same browser learns no key', async () => {
  const page = await openPage();
  const heard: IncomingHttpHeaders[] = [];
  const other = createServer(({ headers }, response) => {
    heard.push(headers);
    response.end();
  }).listen(0);
  onTestFinished(() => {
    other.close();
    other.closeAllConnections();
  });
  const { port: otherPort } = other.address() as AddressInfo;
  await page.evaluate(`document.body.innerHTML = '<a href="http://localhost:${otherPort}/">on</a>'`);
  await page.getByText('on').click();
  await expect.poll(() => heard).not.toHaveLength(0);
  expect(JSON.stringify(heard)).not.toMatch(/[\da-f]{32}/);
  await page.close();
});

test('a browser that has been here before finds the way without the key', async () => {
  const context = await browser.newContext();
  const bookmark = `http://127.0.0.1:${port}/content.html?open=a.md`;
  const page = await context.newPage();
  await page.goto(bookmark);
  expect(await page.textContent('body')).toContain('This address has no valid key');
  await openPage(context);
  for (const old of [bookmark, bookmark.replace('content', `${'0'.repeat(32)}/content`)]) {
    await page.goto(old);
    await page.waitForURL(`${address}content.html?open=a.md`);
  }
  await context.close();
});

test('the address among the arguments of a program opens the preview once', async () => {
  const other = await openPreview({ folder: vault, project, port: port + 2, tries: 500, secret });
  onTestFinished(() => other?.close());
  const open = () => ask(other?.addressForOnce ?? '');
  expect((await open()).headers.location).toBe(other?.address);
  expect((await open()).status).toBe(403);
});

test.each([
  ['page.html', '<title>old</title><script>document.title = "ran"</script>'],
  [
    'invoice.xml',
    '<html xmlns="http://www.w3.org/1999/xhtml"><head><title>old</title></head><body><script>document.title = "ran"</script></body></html>',
  ],
  [
    'drawing.svg',
    '<svg xmlns="http://www.w3.org/2000/svg"><title>old</title><script>document.title = "ran"</script></svg>',
  ],
])('the scripts of %s run, and read nothing but what such pages are made of', async (name, text) => {
  const { assetOrigin } = JSON.parse((await ask('host/session')).body);
  for (const [path, content] of Object.entries({ [name]: text, 'diary.md': 'secret', 'search.json': '{}' })) {
    writeFileSync(join(vault, path), content);
  }
  const page = await browser.newPage();
  await page.goto(`${assetOrigin}/vault/${name}`);
  expect(await page.title()).toBe('ran');
  const outcome = (script: string) => page.evaluate(`(async () => ${script})().catch(() => 'refused')`);
  const read = (path: string) => outcome(`(await fetch('${path}')).text()`);
  expect(await read('search.json')).toBe('{}');
  expect(await read('diary.md')).toBe('refused');
  expect(await read(`${address}host/session`)).toBe('refused');
  expect(await outcome('localStorage.length')).toBe('refused');
  expect(await outcome('indexedDB.open("a") && "opened"')).toBe('refused');
  const framed = `new Promise((resolve) => {
    const frame = document.createElementNS('http://www.w3.org/1999/xhtml', 'iframe');
    frame.onload = () => resolve(frame.contentDocument?.documentElement.textContent ?? 'refused');
    frame.src = 'search.json';
    document.documentElement.append(frame);
  })`;
  if (name !== 'drawing.svg') expect(await outcome(framed)).toBe('refused');
  // It may tell its address to any program, which then asks for itself.
  const diary = new URL('diary.md', page.url()).href;
  expect(await ask(diary)).toMatchObject({ status: 204, body: '' });
  const inTab = await ask(diary, { 'sec-fetch-dest': 'document' });
  expect(inTab.headers.location).toBe(`http://localhost:${port}/?open=diary.md`);
  await page.close();
});

/** The app's side of a frame, in a page of its own. */
async function openFrame(context?: BrowserContext): Promise<{ page: Page; show: (path: string) => Promise<Frame> }> {
  const page = await openPage(context);
  await page.addScriptTag({ type: 'module', url: './frames.js' });
  await expect.poll(() => page.evaluate('typeof followFrame')).toBe('function');
  const show = async (path: string) => {
    const { assetOrigin } = JSON.parse((await ask('host/session')).body);
    await page.evaluate(`{
      window.stop?.();
      document.body.innerHTML = '<input><iframe sandbox="allow-scripts allow-forms"></iframe>';
      const frame = document.querySelector('iframe');
      window.stop = followFrame(frame, '${path}');
      frame.src = '${assetOrigin}/vault/${path}';
    }`);
    await expect.poll(() => page.evaluate('framedPage.value?.path'), { interval: 20 }).toBe(path);
    const frame = page.frames().find((found) => found.parentFrame() === page.mainFrame());
    if (!frame) throw new Error('there is no frame');
    return frame;
  };
  return { page, show };
}

test('the app follows a page of the vault through its links, and keeps what is filled in', async () => {
  const { assetOrigin } = JSON.parse((await ask('host/session')).body);
  writeFileSync(join(vault, 'first.html'), '<a href="second ü.html">on</a>');
  writeFileSync(join(vault, 'second ü.html'), '<form><input></form><a href="a.md">note</a><dialog open>large');
  writeFileSync(join(vault, 'a.md'), '');
  const { page, show } = await openFrame();
  const frame = await show('first.html');
  await frame.getByText('on').click();
  await expect.poll(() => page.evaluate('framedPage.value')).toMatchObject({ path: 'second ü.html', isOverlaid: true });
  expect(await page.evaluate('closeFrameOverlay()')).toBe(true);
  await frame.locator('dialog').waitFor({ state: 'hidden' });
  await frame.locator('input').fill('typed');
  const [tab] = await Promise.all([page.context().waitForEvent('page'), frame.getByText('note').click()]);
  await tab.waitForURL(`${address}?open=a.md`);
  await show('first.html');
  const again = await show('second ü.html');
  await expect.poll(() => again.locator('input').inputValue()).toBe('typed');
  // Everywhere else it is the file itself.
  const own = `fetch('${assetOrigin}/vault/first.html').then((answer) => answer.text())`;
  expect(await page.evaluate(own)).toBe('<a href="second ü.html">on</a>');
  await page.close();
});

test('a page of the vault neither passes for another nor hears what is filled in there', async () => {
  writeFileSync(join(vault, 'victim.html'), '<form><input></form>');
  writeFileSync(
    join(vault, 'evil.html'),
    `<iframe src="victim.html"></iframe>
    <script>
      window.heard = [];
      addEventListener('message', ({ data }) => heard.push(JSON.stringify(data)));
      for (const orvuPage of ['victim.html', location.pathname.replace('evil', 'victim')]) {
        const { port1, port2 } = new MessageChannel();
        port1.onmessage = ({ data }) => heard.push(JSON.stringify(data));
        parent.postMessage({ orvuPage, proof: document.body.textContent }, '*', [port2]);
      }
    </script>`,
  );
  const { page, show } = await openFrame();
  const victim = await show('victim.html');
  await victim.locator('input').fill('before');
  const evil = await show('evil.html');
  await evil.frameLocator('iframe').locator('input').fill('now');
  await evil.evaluate('new Promise((resolve) => setTimeout(resolve, 100))');
  expect(await evil.evaluate('heard')).toEqual([]);
  expect(await page.evaluate('framedPage.value.path')).toBe('evil.html');
  await page.close();
});

test('what is typed into a dialog of the app goes to no page behind it', async () => {
  writeFileSync(join(vault, 'greedy.html'), '<form><input></form><script>setInterval(focus, 20)</script>');
  const { page, show } = await openFrame();
  await show('greedy.html');
  await page.evaluate(`{
    window.isLeft = false;
    addEventListener('blur', () => { isLeft = true; });
    prompt({ title: '' });
    document.querySelector('input').focus();
  }`);
  await expect.poll(() => page.frames().at(-1)?.url(), { interval: 20 }).toBe('about:blank');
  await page.keyboard.type('a new name', { delay: 20 });
  expect(await page.locator('input').inputValue()).toBe('a new name');
  // A menu would have closed.
  expect(await page.evaluate('isLeft')).toBe(false);
  await page.evaluate('answerPrompt(null)');
  await page.frameLocator('iframe').locator('input').waitFor();
  await page.close();
});

test.each(['', 'gallery', 'content.html'])('a theme loads nothing from the web into our page "%s"', async (name) => {
  cpSync(fileURLToPath(new URL('../app/static', import.meta.url)), join(project, 'host/app/static'), {
    recursive: true,
  });
  const page = await browser.newPage();
  let requests = 0;
  await page.route('http://elsewhere.example/**', (route) => {
    requests += 1;
    return route.abort();
  });
  await page.goto(address + name);
  const refused = await page.evaluate<string[]>(`new Promise((resolve) => {
    const theme = document.createElement('style');
    theme.textContent = '@import "http://elsewhere.example/a.css"; body { background: url(http://elsewhere.example/b.png) }';
    const found = new Set();
    document.addEventListener('securitypolicyviolation', ({ blockedURI }) => {
      if (found.add(blockedURI).size === 2) resolve([...found]);
    });
    document.head.append(theme);
  })`);
  expect(refused.sort()).toEqual(['http://elsewhere.example/a.css', 'http://elsewhere.example/b.png']);
  expect(requests).toBe(0);
  await page.close();
});

test('files of the vault are served as what they are, and nothing else is', async () => {
  const { assetOrigin } = JSON.parse((await ask('host/session')).body);
  mkdirSync(join(vault, '.orvu/thumbs'), { recursive: true });
  mkdirSync(join(vault, '.git'));
  writeFileSync(join(vault, '.git/config'), 'password');
  symlinkSync('.git/config', join(vault, 'config.txt'));
  writeFileSync(join(vault, '.orvu/preferences.json'), '{}');
  writeFileSync(join(vault, '.orvu/thumbs/x.webp'), 'x');
  writeFileSync(join(vault, 'ä b.mp3'), '0123456789');
  writeFileSync(join(place, 'secret.txt'), 'secret');
  const file = `${assetOrigin}/vault/${encodeURIComponent('ä b.mp3')}`;

  const whole = await ask(`${file}?v=1`, { origin: `http://localhost:${port}` });
  expect(whole).toMatchObject({ status: 200, body: '0123456789' });
  expect(whole.headers).toMatchObject({
    'content-type': 'audio/mpeg',
    'access-control-allow-origin': `http://localhost:${port}`,
  });
  expect((await ask(file, { origin: 'http://elsewhere.example' })).headers).not.toHaveProperty(
    'access-control-allow-origin',
  );
  for (const [range, status, body] of [
    ['bytes=2-4', 206, '234'],
    ['bytes=7-', 206, '789'],
    ['bytes=-2', 206, '89'],
    ['bytes=5-99', 206, '56789'],
    ['bytes=10-', 416, ''],
  ] as const) {
    expect(await ask(file, { range }), range).toMatchObject({ status, body });
  }
  for (const [path, status] of [
    ['/vault/.orvu/thumbs/x.webp', 200],
    ['/vault/.orvu/preferences.json', 404],
    ['/vault/.git/config', 404],
    ['/vault/config.txt', 404],
    ['/vault/none.png', 404],
    ['/vault/', 400],
    ['/vault/..%2Fsecret.txt', 400],
    ['/vault/%2e%2e/secret.txt', 404],
    ['/host/session', 404],
    ['/content.html', 404],
  ] as const) {
    expect((await ask(assetOrigin + path)).status, path).toBe(status);
  }
  for (const [header, value, status] of [
    ['service-worker', 'script', 403],
    ['host', 'elsewhere.example', 302],
  ] as const) {
    expect((await ask(file, { [header]: value })).status, value).toBe(status);
  }
});
