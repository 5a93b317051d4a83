import { type ReadonlySignal, signal } from '@preact/signals';
import { imageExtensions, imageMimeType } from '../../bridge/fileKind';
import { errorText } from '../../bridge/hostErrors';
import { resourceFs } from '../../bridge/resourceFiles';
import { pickImage } from '../../bridge/services/files';
import { currentVault } from '../../bridge/vaultSettings';
import { vaultStore } from '../../bridge/vaultStore';
import {
  clampCrop,
  type ImageCrop,
  type ImageIcon,
  iconImagesFolder,
  imageIconValue,
  parseIconValue,
  unusedIconImages,
} from '../../shared/icons/iconValue';
import { measureImageBytes, svgAspectRatio } from '../../shared/images/imageSize';
import { scalePicture } from '../../shared/images/scalePicture';
import { fileExtensionOf } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { hashedName } from '../files/hashedName';
import { iconOf, setIcon } from './layoutEntries';

const iconMaxPx = 1024;
const iconMaxBytes = 512 * 1024;

const cropRequest = signal<Pick<ImageIcon, 'file' | 'crop'> | null>(null);

/** The picture whose crop is being chosen, and the crop to begin with; null while the dialog is closed. */
export const iconCropRequest: ReadonlySignal<Pick<ImageIcon, 'file' | 'crop'> | null> = cropRequest;

export function closeIconCrop(): void {
  cropRequest.value = null;
}

/** The largest square in the middle of a picture of this aspect ratio. */
export function centredCrop(a: number): ImageCrop {
  return clampCrop({ cx: 0.5, cy: 0.5, s: 1, a });
}

/** Opens the crop dialog for the vault's icon, if that is a picture. */
export function recropVaultIcon(): void {
  const icon = parseIconValue(iconOf('') ?? '');
  if (icon?.kind === 'image') cropRequest.value = { file: icon.file, crop: icon.crop };
}

/** Makes a picture of the icon folder the vault's icon. */
export function setVaultIconImage(file: string, crop: ImageCrop): void {
  setIcon('', imageIconValue(file, clampCrop(crop)));
  pruneVaultIconImages();
}

/** Trashes the uploaded pictures that the vault's icon doesn't show. The phone can't list folders, so there all stay. */
export function pruneVaultIconImages(): void {
  for (const file of unusedIconImages(iconImageFiles(), [iconOf('')])) {
    try {
      vaultStore().trash(`${iconImagesFolder}/${file}`);
    } catch {
      // It only takes room, and the next time is as good.
    }
  }
}

function iconImageFiles(): readonly string[] {
  const folder = `${currentVault()?.path}/${iconImagesFolder}`;
  const files = withFallback<readonly string[]>(() => resourceFs.readdirSync(folder), []);
  return files.filter((file) => imageExtensions.includes(fileExtensionOf(file)));
}

interface IconPicture {
  readonly bytes: Uint8Array<ArrayBuffer>;
  readonly extension: string;
  readonly aspect: number;
}

/** A picked file as it is to be stored, or why it can't be an icon. */
async function iconPicture(path: string): Promise<IconPicture | string> {
  const extension = fileExtensionOf(path);
  const type = imageMimeType(extension);
  if (!type) return `orvu cannot use ${extension ? `a .${extension} file` : 'that file'} as an icon`;
  const bytes = resourceFs.readFileSync(path);
  const isSvg = extension === 'svg';
  if (isSvg && bytes.length > iconMaxBytes) return 'That SVG is larger than 512 KB — export it smaller first';
  const { w, h } = await measureImageBytes(bytes, type);
  const hasSize = w > 0 && h > 0;
  if (isSvg) return { bytes, extension, aspect: hasSize ? w / h : svgAspectRatio(new TextDecoder().decode(bytes)) };
  if (!hasSize) return 'That file is not an image orvu can read';
  if (Math.max(w, h) <= iconMaxPx && bytes.length <= iconMaxBytes) return { bytes, extension, aspect: w / h };
  const small = await scalePicture(new Blob([bytes], { type }), { longestSide: iconMaxPx, quality: 0.92 });
  return {
    bytes: new Uint8Array(await small.arrayBuffer()),
    extension: small.type.slice('image/'.length),
    aspect: w / h,
  };
}

/** Lets the user pick a picture, stores it and asks for its crop. The vault's icon changes only when that is saved. */
export async function uploadVaultIcon(): Promise<void> {
  try {
    const path = await pickImage();
    if (path === null) return;
    const picture = await iconPicture(path);
    if (typeof picture === 'string') return void toastError(picture);
    const file = hashedName(path, picture.bytes, picture.extension, 'icon');
    vaultStore().write(`${iconImagesFolder}/${file}`, picture.bytes, null);
    cropRequest.value = { file, crop: centredCrop(picture.aspect) };
  } catch (error) {
    toastError(`Could not use that image: ${errorText(error)}`);
  }
}
