import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Browser, chromium, type Page } from 'playwright';
import { findBrowser } from '../scripts/browser.mjs';
import { installPaintHook } from './paint';
import { type Preview, startPreview } from './preview';
import { makeVault } from './vault/makeVault';

export interface MeasuredVault extends Preview {
  readonly folder: string;
  /** Of its notes. */
  readonly paths: readonly string[];
}

/** Where things are measured: Chromium, and the real preview over generated vaults. */
export class BenchContext {
  private readonly vaults = new Map<number, Promise<MeasuredVault>>();
  private readonly ownVaults: MeasuredVault[] = [];
  private readonly folder = mkdtempSync(join(tmpdir(), 'orvu-bench-'));
  private readonly clear = () => rmSync(this.folder, { recursive: true, force: true });

  private constructor(
    readonly project: string,
    private readonly browser: Browser,
  ) {
    process.once('exit', this.clear);
  }

  static async open(project: string): Promise<BenchContext> {
    // Whatever ends this process, what it started ends with it.
    for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.once(signal, () => process.exit(1));
    // A shell that npm has started it by ends without a word to it.
    const { ppid } = process;
    setInterval(() => process.ppid === ppid || process.exit(1), 1000).unref();
    return new BenchContext(project, await chromium.launch({ executablePath: findBrowser() ?? '' }));
  }

  /** A window like a phone's. Less motion, since time that something slides in is not time that it takes. */
  async newPage(): Promise<Page> {
    const browserContext = await this.browser.newContext({
      viewport: { width: 390, height: 844 },
      deviceScaleFactor: 2,
      hasTouch: true,
      reducedMotion: 'reduce',
    });
    const page = await browserContext.newPage();
    await installPaintHook(page);
    return page;
  }

  /** A vault of so many notes in nested folders, served by the preview. Made once. */
  vault(noteCount: number): Promise<MeasuredVault> {
    const known = this.vaults.get(noteCount) ?? this.makeVault(noteCount);
    this.vaults.set(noteCount, known);
    return known;
  }

  /** An empty folder for the files of one measurement. */
  newFolder(): string {
    return mkdtempSync(join(this.folder, 'own-'));
  }

  /** Serves such a folder by the preview, until the measurement ends. */
  async serve(folder: string, paths: readonly string[] = []): Promise<MeasuredVault> {
    const vault = { ...(await startPreview(this.project, folder)), folder, paths };
    this.ownVaults.push(vault);
    return vault;
  }

  /** Closes all pages, ends what `serve` has started, and removes the folders. */
  async endMeasurement(): Promise<void> {
    await Promise.all(this.browser.contexts().map((context) => context.close()));
    for (const { close, folder } of this.ownVaults.splice(0)) {
      close();
      rmSync(folder, { recursive: true, force: true });
    }
  }

  async close(): Promise<void> {
    await this.endMeasurement();
    await this.browser.close();
    for (const vault of this.vaults.values()) (await vault).close();
    this.clear();
  }

  private async makeVault(noteCount: number): Promise<MeasuredVault> {
    const folder = join(this.folder, `${noteCount} notes`);
    mkdirSync(folder);
    const paths = makeVault(folder, noteCount);
    return { ...(await startPreview(this.project, folder)), folder, paths };
  }
}
