export interface PictureLimits {
  /** Pixels of the longer side. Smaller pictures keep their size. */
  readonly longestSide: number;
  /** 0 to 1. */
  readonly quality: number;
}

/** The picture, small enough, as WebP where the browser can write that. Its type says what it is. Fails for anything that doesn't decode. */
export async function scalePicture(picture: Blob, { longestSide, quality }: PictureLimits): Promise<Blob> {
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
    // WebKit (seen in WebKitGTK 2.50) writes PNG instead, which is several times larger for a photograph.
    const isLarge = scaled.type !== 'image/webp' && picture.type === 'image/jpeg';
    return isLarge ? await canvas.convertToBlob({ type: 'image/jpeg', quality }) : scaled;
  } finally {
    bitmap.close();
  }
}
