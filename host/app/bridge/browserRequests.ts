import type { DeviceRequests } from '../../../src/bridge/records/device';
import type { MailAnswer, MailPartRef } from '../../../src/bridge/records/mail';
import type { MailAttachmentRequests } from '../../../src/bridge/records/mailMethods';
import { errorText } from '../../../src/shared/errorText';
import { fromBase64 } from '../../core/base64';
import { failure } from '../../core/failures';
import type { Answers } from '../../core/host';
import type { BridgeContext } from './bridgeContext';
import { download, temporaryAddress } from './download';
import { drawPicture } from './drawPicture';
import { mailAttachment } from './mailAttachment';
import { pickImage } from './pickedFiles';

const outsideSchemes = ['http:', 'https:', 'mailto:', 'tel:'];

/** The page puts an object of its own in its place. */
const { clipboard } = navigator;

/** Requests that only a browser can answer. */
export function browserRequests(context: BridgeContext) {
  return {
    'host.copyText': (text) => copying(() => clipboard.writeText(text)),
    'host.copyImage': (png) => copying(() => clipboard.write([new ClipboardItem({ 'image/png': pngBlob(png) })])),
    'host.readClipboardText': () => clipboard.readText(),
    'host.openExternal': openExternal,
    'host.openWith': (path) => openTab(context.assetOrigin + addressOf(path)),
    'host.pickImage': pickImage,
    'host.saveFile': (name, type, text) => download(name, new Blob([text], { type })),
    'host.voiceSaveAs': (path, name) => saveVaultFile(context, path, name),
    'host.shot': (...args) => drawPicture(context, ...args),
    'host.mailOpenAttachment': (part) => handOverAttachment(context, part, openFile),
    'host.mailSaveAttachmentAs': (part) => handOverAttachment(context, part, (file) => download(file.name, file)),
  } satisfies Answers<unknown, DeviceRequests & MailAttachmentRequests>;
}

function handOverAttachment(context: BridgeContext, part: MailPartRef, take: (file: File) => void): MailAnswer {
  try {
    take(mailAttachment(context, part));
    return { ok: true };
  } catch (error) {
    return { ok: false, error: errorText(error).replace(/^mail_\w+: /, '') };
  }
}

/** The new tab has the page's own origin, so a file without a harmless type is downloaded instead. */
function openFile(file: File): void {
  if (file.type) openTab(temporaryAddress(file));
  else download(file.name, file);
}

async function copying(copy: () => Promise<void>): Promise<void> {
  // Only a focused page may copy, and buttons leave the focus where it was: outside, when nothing was written yet.
  window.focus();
  await copy().catch(() => {
    throw failure('the browser does not let this page copy');
  });
}

function pngBlob(base64: string): Blob {
  return new Blob([fromBase64(base64).slice()], { type: 'image/png' });
}

/** The address can come from any note or mail. */
function openExternal(address: string): void {
  if (!outsideSchemes.includes(schemeOf(address))) throw failure(`${address} can't be opened`);
  openTab(address);
}

/** Nothing for what is no whole address. Safari before 17 lacks `URL.canParse`. */
function schemeOf(address: string): string {
  try {
    return new URL(address).protocol;
  } catch {
    return '';
  }
}

function openTab(address: string): void {
  const link = document.createElement('a');
  link.href = address;
  link.target = '_blank';
  link.rel = 'noopener noreferrer';
  link.click();
}

/** The address of an absolute path below the asset origin, which refuses what leads out of the vault. */
function addressOf(absolutePath: string): string {
  const segments = absolutePath.split('/').filter((segment) => segment !== '');
  return `/${segments.map(encodeURIComponent).join('/')}`;
}

async function saveVaultFile({ assetOrigin }: BridgeContext, absolutePath: string, name: string): Promise<string> {
  const response = await fetch(assetOrigin + addressOf(absolutePath));
  if (!response.ok) throw failure(`${absolutePath} can't be read`);
  return download(name, await response.blob());
}
