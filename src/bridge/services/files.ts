import { isPlainObject } from '../../shared/recordRules';
import { requestHost } from '../hostRequest';
import type { LinkPreview } from '../records/linkPreview';
import { allowPickedFile } from '../resourceFiles';
import { currentVault } from '../vaultSettings';

/** Opens a web address outside the app. */
export function openExternal(url: string): true {
  requestHost('host.openExternal', [url]).catch(ignored);
  return true;
}

/** Hands a file of the vault to another app. False without a vault. */
export function openVaultFileWith(path: string): boolean {
  const vault = currentVault();
  if (!vault) return false;
  openWith(`${vault.path}/${path}`);
  return true;
}

/** Where a file of the vault lies on the device; an absolute path stays as it is. Null without a vault. */
export function absolutePath(path: string): string | null {
  if (path.startsWith('/')) return path;
  const root = currentVault()?.path ?? null;
  return root === null || path === '' ? root : `${root}/${path}`;
}

export function openWith(absolute: string): void {
  requestHost('host.openWith', [absolute]).catch(ignored);
}

/** Lets the user choose a picture from the device, which `resourceFs` may read from then on. Null: cancelled. */
export async function pickImage(): Promise<string | null> {
  const path = await requestHost('host.pickImage');
  if (typeof path !== 'string') return null;
  allowPickedFile(path);
  return path;
}

/** What stands behind a web address, or null when the host gives nothing. */
export async function linkPreview(url: string): Promise<LinkPreview | null> {
  const preview = await requestHost('host.linkPreview', [url]);
  return isLinkPreview(preview) ? preview : null;
}

/** The status tells an answer from nothing; the rest is the host's word. */
function isLinkPreview(value: unknown): value is LinkPreview {
  return isPlainObject(value) && 'status' in value;
}

/** Offers a table for download. Answers where it went; null: cancelled. */
export async function saveCsvFile(name: string, text: string): Promise<string | null> {
  const place = await requestHost('host.saveFile', [`${name}.csv`, 'text/csv', text]);
  return typeof place === 'string' ? place : null;
}

/** Draws a page of the vault into a picture file and answers that file's path. */
export async function captureShot(
  htmlPath: string,
  outputPath: string,
  width: number,
  height: number,
): Promise<string> {
  const written = await requestHost('host.shot', [htmlPath, outputPath, width, height]);
  if (typeof written !== 'string') throw new Error('the capture wrote nothing');
  return written;
}

/** Whether another app opened is seen on the screen; the page can do nothing about it. */
function ignored(): void {}
