export interface WebpOptions {
  /** Pixels of the longer side. Smaller pictures keep their size. */
  readonly longestSide: number;
  /** 0 to 1. */
  readonly quality: number;
}

/** The picture as WebP, small enough. Fails for anything that Chromium can't decode. */
export async function scaleToWebp(
  picture: Blob,
  { longestSide, quality }: WebpOptions,
): Promise<Uint8Array<ArrayBuffer>> {
  const bitmap = await createImageBitmap(picture);
  try {
    const factor = Math.min(1, longestSide / Math.max(bitmap.width, bitmap.height));
    const width = Math.max(1, Math.round(bitmap.width * factor));
    const height = Math.max(1, Math.round(bitmap.height * factor));
    const canvas = new OffscreenCanvas(width, height);
    const context = canvas.getContext('2d');
    if (!context) throw new Error('no 2d context');
    context.drawImage(bitmap, 0, 0, width, height);
    const scaled = await canvas.convertToBlob({ type: 'image/webp', quality });
    return new Uint8Array(await scaled.arrayBuffer());
  } finally {
    bitmap.close();
  }
}
