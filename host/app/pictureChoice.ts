import { signal } from '@preact/signals';
import { fileNameFromText } from '../../src/shared/text/fileTitles';
import { toBase64 } from '../core/base64';
import { callHost } from './hostRoute';
import { writeNewFile } from './newFile';

interface PictureQuestion {
  readonly title: string;
  /** Takes the vault path of the picture. */
  readonly use: (path: string) => void;
}

/** Set while a picture is being chosen. */
export const pictureQuestion = signal<PictureQuestion | null>(null);

export function closePictureQuestion(): void {
  pictureQuestion.value = null;
}

/** Copies a picture of the device among the vault's attachments, and answers its path. Fails for what is no picture. */
export async function importPicture(file: File): Promise<string> {
  const [, stem = '', extension] = /^(.*)\.(png|jpe?g|webp|avif|gif|bmp|svg|ico)$/is.exec(file.name) ?? [];
  if (!extension || !(await decodes(file))) throw new Error(`${file.name} is not a picture that can be shown`);
  const folder = (await callHost('attachmentsDir')).replace(/\/+$/, '');
  const base64 = toBase64(new Uint8Array(await file.arrayBuffer()));
  return writeNewFile(folder, fileNameFromText(stem), extension.toLowerCase(), { base64 });
}

async function decodes(file: File): Promise<boolean> {
  const image = new Image();
  image.src = URL.createObjectURL(file);
  try {
    await image.decode();
    return true;
  } catch {
    return false;
  } finally {
    URL.revokeObjectURL(image.src);
  }
}
