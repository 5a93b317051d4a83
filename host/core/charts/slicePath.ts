/** Of a drawing that is 100 wide, with its middle at 50, 50. */
const radius = 50;
const gap = 1.2;

/** How wide the outline of a slice has to be, in its own colour: it rounds the corners, and the path leaves room for it. */
export const outline = 1.6;

/** A slice between two angles in radians, clockwise from the top. `hole` is the radius that stays free. */
export function slicePath(from: number, to: number, hole: number): string {
  const outside = radius - outline / 2;
  const inside = hole > 0 ? hole + outline / 2 : 0;
  const inset = (gap + outline) / 2;
  const half = (to - from) / 2;
  const middle = from + half;
  if (half > Math.PI - 1e-6) return circle(outside) + (inside > 0 ? circle(inside) : '');

  const outerInset = Math.asin(inset / outside);
  // What is thinner than its gaps becomes a stroke.
  if (half <= outerInset) return `M${point(middle, Math.max(inside, radius / 3))}L${point(middle, outside)}`;
  const outer = `M${point(from + outerInset, outside)}${arc(from + outerInset, to - outerInset, outside)}`;
  const innerInset = inside > 0 ? Math.asin(inset / inside) : Math.PI;
  if (half > innerInset)
    return `${outer}L${point(to - innerInset, inside)}${arc(to - innerInset, from + innerInset, inside)}Z`;
  const tip = half > Math.PI / 2 ? inset : inset / Math.sin(half);
  return `${outer}L${point(middle, tip)}Z`;
}

function point(angle: number, distance: number): string {
  return `${(50 + distance * Math.sin(angle)).toFixed(2)} ${(50 - distance * Math.cos(angle)).toFixed(2)}`;
}

/** Towards `to`, whichever way round that is. */
function arc(from: number, to: number, distance: number): string {
  const isLong = Math.abs(to - from) > Math.PI ? 1 : 0;
  return `A${distance} ${distance} 0 ${isLong} ${to > from ? 1 : 0} ${point(to, distance)}`;
}

function circle(distance: number): string {
  return `M${point(0, distance)}${arc(0, Math.PI, distance)}${arc(Math.PI, 2 * Math.PI, distance)}Z`;
}
