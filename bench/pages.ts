import type { Page } from 'playwright';
import { build } from 'vite';
import type { orvuContent as OrvuContent } from '../src/shell/orvuContent';
import type { BenchContext, MeasuredVault } from './benchContext';

declare global {
  var orvuContent: typeof OrvuContent;
  /** What the page and the host have said to each other. Empty it before a measurement. */
  var hostTalk: {
    /** What the page asked with blocking calls; "" for long ones, which only save. */
    calls: string[];
    /** Milliseconds that the page spent on the host's messages. */
    listening: number;
  };
}

/** The real page over a vault, started as the app does it with `scene` in its address. */
export async function startedPage(context: BenchContext, vault: MeasuredVault, scene = ''): Promise<Page> {
  const page = await context.newPage();
  await page.addInitScript(recordHostCalls);
  await page.goto(`${vault.address}content.html`);
  await page.evaluate(async (query) => orvuContent.init(await (await fetch(`./host/session?${query}`)).json()), scene);
  // It fetches its screens once it has nothing else to do.
  await page.waitForLoadState('networkidle');
  return page;
}

/** Runs in the page, before its own scripts. */
function recordHostCalls(): void {
  globalThis.hostTalk = { calls: [], listening: 0 };
  const { send } = XMLHttpRequest.prototype;
  XMLHttpRequest.prototype.send = function (body) {
    hostTalk.calls.push(typeof body === 'string' ? body : '');
    send.call(this, body);
  };
  const onMessage = Object.getOwnPropertyDescriptor(WebSocket.prototype, 'onmessage');
  Object.defineProperty(WebSocket.prototype, 'onmessage', {
    set(listener: (event: MessageEvent) => void) {
      onMessage?.set?.call(this, (event: MessageEvent) => {
        const start = performance.now();
        listener(event);
        hostTalk.listening += performance.now() - start;
      });
    },
  });
}

/** Milliseconds until a copy of what an element shows, made of plain elements, is painted in its place. */
export function plainCopyTime(page: Page, selector: string): Promise<number> {
  return page.evaluate(async (selector) => {
    const shown = document.querySelector<HTMLElement>(selector);
    if (!shown) throw new Error(`Nothing is shown at ${selector}`);
    const html = shown.outerHTML;
    shown.style.display = 'none';
    await painted();
    const start = performance.now();
    shown.insertAdjacentHTML('afterend', html);
    await painted();
    const time = performance.now() - start;
    shown.nextElementSibling?.remove();
    shown.style.display = '';
    return time;
  }, selector);
}

/** An empty page beside the real one, which may ask the host as well. */
export async function emptyPage(context: BenchContext, vault: MeasuredVault, body = ''): Promise<Page> {
  const page = await context.newPage();
  await page.goto(`${vault.address}icon-counts.json`);
  await page.setContent(`<!doctype html><style>body { margin: 0 }</style>${body}`);
  return page;
}

/** A script of `bench/pages/` with all that it imports, as the build makes it. */
export async function bundled(context: BenchContext, name: string): Promise<string> {
  const result = await build({
    configFile: false,
    root: context.project,
    publicDir: false,
    logLevel: 'warn',
    build: {
      write: false,
      target: 'chrome111',
      rolldownOptions: { input: `bench/pages/${name}`, output: { format: 'iife' } },
    },
  });
  const [bundle] = [result].flat();
  const script = bundle && 'output' in bundle ? bundle.output[0] : undefined;
  if (!script) throw new Error(`bench/pages/${name} gave no script`);
  return script.code;
}
