import { toBase64 } from '../../core/base64';
import { failure } from '../../core/failures';
import type { BridgeContext } from './bridgeContext';

const largestSide = 4096;

/** Draws the board of a page in the vault into a picture file, and answers that file's path. */
export async function drawPicture(
  { call }: BridgeContext,
  page: string,
  output: string,
  width: number,
  height: number,
): Promise<string> {
  const html = new DOMParser().parseFromString(call('readText', [page]), 'text/html');
  const drawing = html.querySelector('svg');
  if (!drawing) throw failure(`${page} holds no drawing`);
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(new XMLSerializer().serializeToString(drawing))}`;
  await image.decode();

  const canvas = new OffscreenCanvas(Math.min(width, largestSide), Math.min(height, largestSide));
  canvas.getContext('2d')?.drawImage(image, 0, 0, canvas.width, canvas.height);
  const png = await canvas.convertToBlob({ type: 'image/png' });
  call('write', [output, { base64: toBase64(new Uint8Array(await png.arrayBuffer())) }]);
  return output;
}
