import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { type Browser, chromium, type Page } from 'playwright';
import { build } from 'vite';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { findBrowser } from '../../scripts/browser.mjs';
import type { OpenPort } from './openPort';
import { openPreview } from './preview';

/** A page that does with the bridge what the real one does. */
const script = `
  const pending = new Map();
  window.__orvuResolve = (id, ok, result) => pending.get(id)({ ok, value: JSON.parse(result) });
  window.pushes = [];
  window.orvuContent = { applyWatchEvents: (events) => pushes.push(...events) };
  window.call = (method, ...args) => JSON.parse(orvuHost.call(token, method, JSON.stringify(args)));
  window.ask = (method, ...args) => new Promise((resolve) => {
    pending.set(pending.size, resolve);
    orvuHost.request(token, pending.size - 1, method, JSON.stringify(args));
  });
`;

let preview: OpenPort | null;
let browser: Browser;
const folder = mkdtempSync(join(tmpdir(), 'orvu-preview-'));
const vault = join(folder, 'vault');

beforeAll(async () => {
  for (const name of ['vault', 'project/dist']) mkdirSync(join(folder, name), { recursive: true });
  const project = join(folder, 'project');
  writeFileSync(
    join(project, 'dist/content.html'),
    '<!doctype html><i>%ASSET_ORIGIN%</i><script type="module" src="./content.js"></script>',
  );
  writeFileSync(join(project, 'dist/content.js'), script);
  await build({
    configFile: false,
    logLevel: 'error',
    build: {
      outDir: join(project, 'dist-host/app'),
      rolldownOptions: {
        input: { bridge: fileURLToPath(new URL('../app/bridge.ts', import.meta.url)) },
        output: { entryFileNames: '[name].js' },
      },
    },
  });
  preview = await openPreview({ folder: vault, project, port: 4700, tries: 200 });
  browser = await chromium.launch({ executablePath: findBrowser() });
}, 60_000);

afterAll(async () => {
  await browser.close();
  preview?.close();
  rmSync(folder, { recursive: true });
});

async function openPage(): Promise<Page> {
  const page = await browser.newPage();
  await page.goto(`http://localhost:${preview?.port}/content.html`);
  await page.evaluate(
    'fetch("/host/session").then((answer) => answer.json()).then((options) => { window.token = options.bridgeToken; })',
  );
  return page;
}

test('try', async () => {
  const page = await openPage();
  console.log(await page.evaluate('call("write", "a.md", "text")'));
  console.log(await page.evaluate('call("tree")'));
  console.log(await page.evaluate('ask("host.rescan", false)'));
  console.log(await page.evaluate('ask("host.copyText", "false")'));
  writeFileSync(join(vault, 'b.md'), 'x');
  const t = Date.now();
  await page.waitForFunction('pushes.some(({ path }) => path === "b.md")');
  console.log(Date.now() - t, await page.evaluate('pushes'));
  await page.evaluate('addEventListener("pagehide", () => call("write", "last.md", "last words"))');
  await page.goto('about:blank');
  await expect.poll(() => readFileSync(join(vault, 'last.md'), 'utf8')).toBe('last words');
});
