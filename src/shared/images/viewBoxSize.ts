/** Width and height by the text of an SVG's `viewBox`; null unless that is four numbers. */
export function viewBoxSize(box: string): { readonly width: number; readonly height: number } | null {
  const numbers = box
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  const [, , width = 0, height = 0] = numbers;
  return numbers.length === 4 && numbers.every(Number.isFinite) ? { width, height } : null;
}
