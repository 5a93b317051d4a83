import { signal } from '@preact/signals';
import { fileUrl } from '../bridge/fileUrl';
import type { ThumbInfo, WatchEvent } from '../bridge/records/vault';
import { onVaultChanges } from '../bridge/vaultChanges';
import { vaultStore } from '../bridge/vaultStore';
import { scalePicture } from '../shared/images/scalePicture';
import { memoize } from '../shared/memoize';
import { fileExtensionOf } from '../shared/pathParts';
import { whenIdle } from '../shared/whenIdle';
import { withFallback } from '../shared/withFallback';
import { preferences } from './settings/preferences';

const thumbnailFormat = { longestSide: 640, quality: 0.82 };
const longestWaitMs = 1000;
const scalableExtensions: ReadonlySet<string> = new Set(['png', 'jpg', 'jpeg', 'webp', 'avif', 'bmp', 'gif']);

/** What the host said of each picture, until the picture changes. */
const thumbnails = new Map<string, ThumbInfo>();
const lookUpThumbnail = memoize((path: string) => vaultStore().thumbLookup(path), thumbnails);
/** Thumbnails by name, which changes with the picture. */
const failed = new Set<string>();
const inProgress = new Set<string>();

/** Goes up when a picture has another address than before, so that whoever shows one asks again. */
const thumbnailRevision = signal(0);

/** The address to show a picture of the vault by: its small version, which is made on first use, else the file. */
export function imageUrl(path: string): string {
  if (!mayHaveThumbnail(path)) return fileUrl(path);
  thumbnailRevision.value;
  const thumbnail = thumbnailOf(path);
  if (thumbnail?.hit) return fileUrl(`.orvu/thumbs/${thumbnail.name}`);
  if (thumbnail && !failed.has(thumbnail.name)) void makeThumbnail(path, thumbnail.name);
  return fileUrl(path);
}

/** What the host says of a picture that `imageUrl` shows later. */
export function askForThumbnail(path: string): void {
  if (mayHaveThumbnail(path)) thumbnailOf(path);
}

function mayHaveThumbnail(path: string): boolean {
  return preferences.value.thumbnails && scalableExtensions.has(fileExtensionOf(path));
}

function thumbnailOf(path: string): ThumbInfo | null {
  return withFallback(() => lookUpThumbnail(path), null);
}

/** Makes and stores the small version of a picture. One that can't be made isn't tried again. */
async function makeThumbnail(path: string, name: string): Promise<void> {
  if (inProgress.has(name)) return;
  inProgress.add(name);
  try {
    const response = await fetch(fileUrl(path), { cache: 'no-cache' });
    if (!response.ok) throw new Error(`fetch ${response.status}`);
    const picture = await scalePicture(await response.blob(), thumbnailFormat);
    const bytes = new Uint8Array(await picture.arrayBuffer());
    // The page stands still while the host stores it, and somebody may be scrolling past the picture.
    await new Promise((resolve) => whenIdle(resolve, { timeout: longestWaitMs }));
    // Another picture may lie there by now, and it would keep this one's thumbnail for good.
    if (thumbnails.get(path)?.name !== name) return;
    vaultStore().thumbPut(name, bytes);
    thumbnails.set(path, { name, hit: true });
    thumbnailRevision.value++;
  } catch (error) {
    failed.add(name);
    console.warn(`orvu: thumbnail for ${path} failed`, error);
  } finally {
    inProgress.delete(name);
  }
}

/** Called once by the start-up list. */
export function startThumbnails(): void {
  onVaultChanges(forgetChanged);
}

function forgetChanged(events: readonly WatchEvent[]): void {
  const changed = events.filter((event) => thumbnails.delete(event.path));
  if (changed.length > 0) thumbnailRevision.value++;
}
