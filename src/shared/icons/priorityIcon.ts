/**
 * Builds a 14 by 14 SVG as text from a priority level. `shapes` picks the drawing and
 * `priorityIconSvg` wraps it; colours are CSS variables, so the icon follows the theme without
 * being built again.
 */
const rect = (x: number, y: number, width: number, height: number, radius: number, token: string) =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="var(${token})"/>`;

/**
 * Each bar's y is 12.5 minus its height, so all three stand on one baseline.
 */
const bars = [
  { x: 1.5, height: 4 },
  { x: 5.75, height: 7 },
  { x: 10, height: 10 },
];

function shapes(level: number): readonly string[] {
  if (level === 0) return [3, 7, 11].map((x) => `<circle cx="${x}" cy="7" r="0.75" fill="var(--orvu-text-3)"/>`);
  if (level === 4)
    return [
      rect(1, 1, 12, 12, 3, '--orvu-danger-solid'),
      rect(6.25, 3.5, 1.5, 5, 0.75, '--orvu-text-on-accent'),
      rect(6.25, 9.5, 1.5, 1.5, 0.75, '--orvu-text-on-accent'),
    ];
  // Level 2 colours the bars at index 0 and 1 and leaves the third pale.
  return bars.map(({ x, height }, index) =>
    rect(x, 12.5 - height, 2.5, height, 1, index < level ? '--orvu-text-2' : '--orvu-border-strong'),
  );
}

/** SVG text for a priority: dots for level 0, bars for 1 to 3, an exclamation mark for 4. */
export function priorityIconSvg(level: number): string {
  return `<svg class="orvu-priority-icon" data-level="${level}" width="14" height="14" viewBox="0 0 14 14" aria-hidden="true">${shapes(level).join('')}</svg>`;
}
