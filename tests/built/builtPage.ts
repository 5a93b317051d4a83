import { rmSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { chromium, type Frame } from 'playwright';
import { startPreview } from '../../bench/preview';
import { copyDemoVault } from '../../host/server/demoCopy';
import { findBrowser } from '../../scripts/browser.mjs';
import type { Surface } from '../../src/shell/surfaces';

const project = fileURLToPath(new URL('../..', import.meta.url));

export interface DemoScreen {
  readonly surface: Surface;
  readonly path: string;
}

export type BuiltPage = Awaited<ReturnType<typeof openBuiltPage>>;

/** The built page in the built preview, over a copy of the demo vault. `before` runs in each document before its scripts. */
export async function openBuiltPage(before?: () => void) {
  const vault = copyDemoVault(`${project}demo-vault`);
  const preview = await startPreview(project, vault);
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    reducedMotion: 'reduce',
  });
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(error.stack ?? String(error)));
  page.on('console', (message) => message.type() === 'error' && errors.push(message.text()));
  if (before) await page.addInitScript(before);
  await page.goto(`${preview.address}?open=Start here.md`);
  const frame = await (await page.waitForSelector('iframe[src*="content.html"]')).contentFrame();
  if (!frame) throw new Error('The preview shows no page');
  await frame.locator('.cm-content').first().waitFor();
  return {
    page,
    frame,
    errors,
    screens: await demoScreens(frame),
    show: (screen: DemoScreen) => show(frame, screen),
    async close() {
      await browser.close();
      preview.close();
      rmSync(vault, { recursive: true, force: true });
    },
  };
}

/** Calls a member of `orvuContent`, as the host does. */
export function callMember(frame: Frame, name: string, ...args: unknown[]): Promise<unknown> {
  return frame.evaluate(
    ([name, args]) => Reflect.apply(Reflect.get(Reflect.get(window, 'orvuContent'), name), undefined, args),
    [name, args] as const,
  );
}

/** Mounts a screen, and waits until it is drawn and has stopped changing. */
async function show(frame: Frame, screen: DemoScreen): Promise<void> {
  await callMember(frame, 'mount', { ...screen, editable: true });
  // Not `waitForSelector`: its handle would keep the screen alive.
  await frame.locator(`[data-surface="${screen.surface}"] > *`).first().waitFor({ state: 'attached' });
  await frame.evaluate(async () => {
    for (let rest = 0, last = 0; rest < 4; rest++) {
      await new Promise(requestAnimationFrame);
      const count = document.querySelectorAll('*').length;
      if (count !== last) rest = 0;
      last = count;
    }
  });
}

/** What each surface can show of the demo vault; the first of each is its main screen. */
async function demoScreens(frame: Frame): Promise<readonly (readonly DemoScreen[])[]> {
  const { thread, draft, meeting, picture } = await frame.evaluate(async () => {
    const { bridgeToken } = await (await fetch('./host/session')).json();
    const call = (method: string, ...args: unknown[]) =>
      JSON.parse(Reflect.get(window, 'orvuHost')?.call(bridgeToken, method, JSON.stringify(args)) ?? '').ok;
    const paths: string[] = JSON.stringify(call('tree')).match(/(?<="path":")[^"]+/g) ?? [];
    call('host.mailStoreOpen');
    const [{ key, account }] = call('host.mail', 'threads', ['inbox', null, null, 1]).rows;
    return {
      thread: String(key),
      draft: String(call('host.mail', 'createDraft', [{ account, mode: 'new' }])),
      meeting: paths.find((path) => path.endsWith('Website relaunch call.md')) ?? '',
      picture: paths.find((path) => path.endsWith('.webp')) ?? '',
    };
  });
  const targets: Record<Surface, readonly string[]> = {
    markdown: ['Start here.md', meeting],
    code: ['design/themes/evening.css'],
    base: ['Lists/Recipes.base', 'Lists/Reading list.base', 'Lists/Journeys.base'],
    sheet: ['Lists/Budget 2026.csv', 'Lists/Household budget.xlsx'],
    pdf: ['attachments/tenancy-agreement.pdf'],
    image: [picture],
    audio: ['attachments/rain-on-the-shed.ogg'],
    video: ['attachments/robin-film.webm'],
    canvas: ['Boards/Garden plan.canvas', 'Boards/Hut weekend.canvas'],
    folder: ['Garden'],
    tasks: ['today', 'all', 'upcoming', 'completed', 'matrix', 'calendar'],
    calendar: ['month', 'day', '3days', 'week', '2weeks', 'year', 'agenda', 'journal'],
    mail: ['inbox', 'approvals', 'activity', 'drafts', 'scheduled'],
    'mail-thread': [thread],
    'mail-compose': [draft],
    voice: 'meetings voice-notes moments action-items people history insights dictionary snippets styles'.split(' '),
  };
  return Object.entries(targets).map(([surface, paths]) =>
    paths.map((path) => ({ surface: surface as Surface, path })),
  );
}
