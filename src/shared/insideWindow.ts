/**
 * Where something of that size starts so that all of it lies inside the window, moved as little as possible. What is
 * larger than the window starts at the margin.
 */
export function insideWindow(start: number, size: number, windowSize: number, margin: number): number {
  return Math.max(margin, Math.min(start, windowSize - size - margin));
}
