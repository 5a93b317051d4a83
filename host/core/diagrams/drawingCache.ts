import { sha256Hex } from '../contentHash';
import { failure } from '../failures';
import type { Json } from '../host';
import { isObject } from '../settingsFile';
import type { Vault } from '../vault';
import { sanitiseSvg } from './sanitiseSvg';

/** What the page has drawn of a diagram, in the colours of both themes. */
export interface Drawing {
  readonly light: string;
  readonly dark: string;
  readonly width: number;
  readonly height: number;
}

/** The drawing of exactly this source. A damaged one counts as none, so that it is drawn anew. */
export function cachedDrawing(vault: Vault, source: string): Drawing | null {
  try {
    return readDrawing(JSON.parse(vault.text(drawingPath(source))));
  } catch {
    return null;
  }
}

export function cacheDrawing(vault: Vault, source: string, record: Readonly<Record<keyof Drawing, Json>>): void {
  const drawing = readDrawing(record);
  if (!drawing) throw failure('this is no drawing of a diagram');
  vault.write(drawingPath(source), JSON.stringify(drawing));
}

/** Names a source wherever its text would be too long. */
export function sourceHash(source: string): string {
  return sha256Hex(new TextEncoder().encode(source));
}

function drawingPath(source: string): string {
  return `.orvu/cache/diagrams/${sourceHash(source)}.json`;
}

/** Takes anything. Cleaned on the way in and on the way out, since a vault's files may come from anywhere. */
function readDrawing(record: unknown): Drawing | null {
  if (!isObject(record) || typeof record.light !== 'string' || typeof record.dark !== 'string') return null;
  const [light, dark] = [sanitiseSvg(record.light), sanitiseSvg(record.dark)];
  return light && dark ? { light, dark, width: length(record.width), height: length(record.height) } : null;
}

function length(value: Json | undefined): number {
  return typeof value === 'number' && Number.isFinite(value) && value > 0 ? value : 0;
}
