/** What the page asks of the device: clipboard, other apps, files outside the vault. Types only: both sides import them. */

import type { Base64 } from './bytes';

export interface PickedFileCalls {
  /** For paths that `host.pickImage` answered, no others. */
  'host.readPickedFile'(absolutePath: string): Base64;
}

export interface BundleCalls {
  /** A resource that the app ships beside the page, such as an icon catalogue. */
  'host.readBundleFile'(path: string): Base64;
}

export interface DeviceRequests {
  'host.copyText'(text: string): void;
  'host.copyImage'(png: Base64): void;
  /** "": nothing to paste. */
  'host.readClipboardText'(): string;
  'host.openExternal'(url: string): void;
  /** Hands a file of the vault to another app. */
  'host.openWith'(absolutePath: string): void;
  /** An absolute path; null: cancelled. */
  'host.pickImage'(): string | null;
  /** Answers where it went; null: cancelled. */
  'host.saveFile'(name: string, mimeType: string, text: string): string | null;
  /** Offers a copy of a recording. */
  'host.voiceSaveAs'(absolutePath: string, name: string): void;
  /** Draws the vault's page at `page` as a PNG to `output`, and answers that path once the file is there. */
  'host.shot'(page: string, output: string, width: number, height: number): string;
}
