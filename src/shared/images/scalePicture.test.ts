/*
 * Imitates a browser that can't write WebP and checks that `scalePicture` then keeps the type of a
 * PNG or JPEG while still shrinking it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { scalePicture } from './scalePicture';

afterEach(() => vi.restoreAllMocks());

async function picture(type: string): Promise<Blob> {
  const canvas = new OffscreenCanvas(400, 100);
  canvas.getContext('2d')?.fillRect(0, 0, 10, 10);
  return canvas.convertToBlob({ type });
}

test.each([
  ['image/png', 'image/png'],
  ['image/jpeg', 'image/jpeg'],
])('where WebP can’t be written, %s stays what it is', async (type, expected) => {
  const original = await picture(type);
  const write = OffscreenCanvas.prototype.convertToBlob;
  vi.spyOn(OffscreenCanvas.prototype, 'convertToBlob').mockImplementation(function (this: OffscreenCanvas, options) {
    return write.call(this, options?.type === 'image/webp' ? { type: 'image/png' } : options);
  });
  const small = await scalePicture(original, { longestSide: 100, quality: 0.9 });
  expect(small.type).toBe(expected);
  // 400 by 100 with a longest side of 100 gives the factor 0.25, hence 100 by 25.
  expect(await createImageBitmap(small)).toMatchObject({ width: 100, height: 25 });
});
