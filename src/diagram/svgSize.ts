/** Size of an SVG text in CSS pixels: by its view box, else by its own width and height, 0 where it gives none. */
export function svgSize(svg: string): { readonly width: number; readonly height: number } {
  const root = new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
  const box = root.getAttribute('viewBox') ?? '';
  const numbers = box
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  const [, , width = 0, height = 0] = numbers;
  if (numbers.length === 4 && numbers.every(Number.isFinite)) return { width, height };
  const length = (name: string) => Number.parseFloat(root.getAttribute(name) ?? '') || 0;
  return { width: length('width'), height: length('height') };
}
