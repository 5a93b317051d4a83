import { viewBoxSize } from '../shared/images/imageSize';

/** Size of an SVG text in CSS pixels: by its view box, else by its own width and height, 0 where it gives none. */
export function svgSize(svg: string): { readonly width: number; readonly height: number } {
  const root = new DOMParser().parseFromString(svg, 'image/svg+xml').documentElement;
  const length = (name: string) => Number.parseFloat(root.getAttribute(name) ?? '') || 0;
  return viewBoxSize(root.getAttribute('viewBox') ?? '') ?? { width: length('width'), height: length('height') };
}
