import { signal } from '@preact/signals';
import { type FileKind, fileKind } from '../../bridge/fileKind';
import { fileUrl } from '../../bridge/fileUrl';
import { onVaultChanges } from '../../bridge/vaultChanges';

/** What a picture, a sound or a film says about itself. */
export interface MediaInfo {
  /** Size in pixels; 0 for a sound. */
  readonly w: number;
  readonly h: number;
  /** Null for a picture, and where the length isn't known. */
  readonly seconds: number | null;
  readonly frames: null;
}

/** Null: the probe failed, or the file is of a kind without facts. */
const known = new Map<string, MediaInfo | null>();
const probing = new Map<string, Promise<MediaInfo | null>>();
const revision = signal(0);

const probes: Partial<Record<FileKind, (path: string) => Promise<MediaInfo>>> = {
  image: probeImage,
  audio: (path) => probePlayable(document.createElement('audio'), path),
  video: (path) => probePlayable(document.createElement('video'), path),
};

/** The facts of a file, or null while they are fetched and when there are none. A component is drawn again with them. */
export function mediaInfo(path: string): MediaInfo | null {
  revision.value;
  if (!known.has(path)) void probeMedia(path);
  return known.get(path) ?? null;
}

/** Fetches the facts of a file, unless that is under way. Never fails. */
async function probeMedia(path: string): Promise<void> {
  if (probing.has(path)) return;
  const probe = probes[fileKind(path)]?.(path).catch(() => null);
  if (!probe) {
    known.set(path, null);
    return;
  }
  probing.set(path, probe);
  const facts = await probe;
  // The file has changed meanwhile: these are the facts of the old one.
  if (probing.get(path) !== probe) return;
  probing.delete(path);
  known.set(path, facts);
  revision.value++;
}

/** Forgets the facts of files that change. Called once by the start-up list. */
export function startMediaInfo(): void {
  onVaultChanges((events) => {
    const forgotten = events.filter(({ path }) => [known.delete(path), probing.delete(path)].includes(true));
    if (forgotten.length > 0) revision.value++;
  });
}

async function probeImage(path: string): Promise<MediaInfo> {
  const image = new Image();
  image.src = fileUrl(path);
  await image.decode();
  return { w: image.naturalWidth, h: image.naturalHeight, seconds: null, frames: null };
}

async function probePlayable(player: HTMLMediaElement, path: string): Promise<MediaInfo> {
  try {
    await new Promise((resolve, reject) => {
      player.addEventListener('loadedmetadata', resolve);
      player.addEventListener('error', () => reject(new Error(`decode ${path}`)));
      player.preload = 'metadata';
      player.src = fileUrl(path);
    });
    const { videoWidth: w = 0, videoHeight: h = 0 } = player instanceof HTMLVideoElement ? player : {};
    return { w, h, seconds: Number.isFinite(player.duration) ? player.duration : null, frames: null };
  } finally {
    // Only this makes a player let go of its file.
    player.removeAttribute('src');
    player.load();
  }
}
