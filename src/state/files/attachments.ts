import { vaultStore } from '../../bridge/vaultStore';
import { refreshTree } from '../../bridge/vaultTree';
import { dateStamp } from '../../shared/dates/dateStamps';
import { splitExtension } from '../../shared/pathParts';
import { cutToBytes, fileNameFromText } from '../../shared/text/fileTitles';
import { cleanFolderPath } from '../sharing/sharedFolderRules';
import { writeNewFile } from './newFile';

/** What is stored as a picture when it is pasted, with the extension it gets. */
export const imageTypeExtensions: ReadonlyMap<string, string> = new Map([
  ['image/png', 'png'],
  ['image/jpeg', 'jpg'],
  ['image/gif', 'gif'],
  ['image/webp', 'webp'],
  ['image/svg+xml', 'svg'],
]);

/** Writes a new file into the vault's folder of attachments and answers its path. `extension` has no dot, and may be "". */
export function storeAttachmentBytes(bytes: Uint8Array, base: string, extension: string): string {
  const folder = cleanFolderPath(vaultStore().attachmentsDir());
  const path = writeNewFile(folder, base, extension && `.${extension}`, bytes);
  refreshTree();
  return path;
}

/** Bytes that a disk takes for a name, less those of a number behind it. */
const longestName = 240;

/** A name from outside as a file's: it names no folder, is not hidden, and no disk refuses it for its length. */
function safeFileName(name: string): { readonly stem: string; readonly extension: string } {
  const { stem, extension } = splitExtension(name.replace(/[\\/:\p{Cc}]/gu, '-').replace(/^[.\s]+/, ''));
  const end = cutToBytes(extension, longestName / 2);
  return { stem: cutToBytes(stem, longestName - end.length) || 'Attachment', extension: end };
}

/** Stores a file that brings a name along. */
export function saveAttachment(bytes: Uint8Array, fileName: string): string {
  const { stem, extension } = safeFileName(fileName);
  return storeAttachmentBytes(bytes, stem, extension.slice(1));
}

const bytesOf = async (file: File) => new Uint8Array(await file.arrayBuffer());

export async function saveDroppedFile(file: File): Promise<string> {
  return saveAttachment(await bytesOf(file), file.name);
}

/** Stores a picture under its own name, as far as an embed can hold that. */
export async function saveDroppedImage(file: File): Promise<string> {
  const { stem, extension } = splitExtension(file.name);
  return saveAttachment(await bytesOf(file), fileNameFromText(stem, 'Image') + extension);
}

/** Stores a picture under the time of day. Fails for anything else. */
export async function savePastedImage(file: File): Promise<string> {
  const extension = imageTypeExtensions.get(file.type);
  if (!extension) throw new Error(`not an image: ${file.type || file.name}`);
  return storeAttachmentBytes(await bytesOf(file), `Pasted image ${dateStamp()}`, extension);
}
