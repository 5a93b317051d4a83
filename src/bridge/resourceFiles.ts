import { withFallback } from '../shared/withFallback';
import { base64ToBytes } from './base64';
import { callHost } from './hostCall';

const bundlePrefix = 'bundle:resources/';
const pickedFiles = new Set<string>();

/** Lets the page read a file outside the vault that the user has just chosen. */
export function allowPickedFile(path: string): void {
  pickedFiles.add(path);
}

type Encoding = string | { readonly encoding: string };

function readFileSync(path: string): Uint8Array<ArrayBuffer>;
function readFileSync(path: string, options: Encoding): string;
function readFileSync(path: string, options?: Encoding): Uint8Array<ArrayBuffer> | string {
  const bytes = readBytes(path);
  const encoding = typeof options === 'object' ? options.encoding : options;
  return encoding === undefined ? bytes : new TextDecoder(encoding, { ignoreBOM: true }).decode(bytes);
}

function readBytes(path: string): Uint8Array<ArrayBuffer> {
  if (path.startsWith(bundlePrefix)) {
    return base64ToBytes(callHost('host.readBundleFile', [path.slice(bundlePrefix.length)]));
  }
  if (pickedFiles.has(path)) return base64ToBytes(callHost('host.readPickedFile', [path]));
  throw notFound(path);
}

function notFound(path: string): Error {
  return Object.assign(new Error(`ENOENT: no such file or directory, open '${path}'`), { code: 'ENOENT', path });
}

/**
 * Read-only files that are not in the vault: resources of the app's bundle, named "bundle:resources/…", and files that
 * the user picked. Every question reads the whole file, so it is for small ones.
 */
export const resourceFs = {
  readFileSync,

  existsSync(path: string): boolean {
    return withFallback(() => readBytes(path), null) !== null;
  },

  statSync(path: string) {
    const size = readBytes(path).length;
    return { size, isFile: () => true, isDirectory: () => false };
  },

  /** Folders can't be listed. */
  readdirSync(path: string): never {
    throw notFound(path);
  },
};
