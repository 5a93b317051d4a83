export interface ImageSize {
  readonly w: number;
  readonly h: number;
}

/** The natural size of a picture; 0 by 0 for bytes that don't decode. */
export async function measureImageBytes(bytes: Uint8Array<ArrayBuffer>, mimeType: string): Promise<ImageSize> {
  const address = URL.createObjectURL(new Blob([bytes], { type: mimeType }));
  try {
    const image = new Image();
    await new Promise((settle) => {
      image.onload = settle;
      image.onerror = settle;
      image.src = address;
    });
    return { w: image.naturalWidth, h: image.naturalHeight };
  } finally {
    URL.revokeObjectURL(address);
  }
}

/** Width divided by height of an SVG's `viewBox`; 1 without a valid one. */
export function svgAspectRatio(svg: string): number {
  const box = /\bviewBox\s*=\s*["']([^"']*)["']/.exec(svg)?.[1] ?? '';
  const size = viewBoxSize(box);
  return size && size.width > 0 && size.height > 0 ? size.width / size.height : 1;
}

/** Width and height by the text of an SVG's `viewBox`; null unless that is four numbers. */
export function viewBoxSize(box: string): { readonly width: number; readonly height: number } | null {
  const numbers = box
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  const [, , width = 0, height = 0] = numbers;
  return numbers.length === 4 && numbers.every(Number.isFinite) ? { width, height } : null;
}
