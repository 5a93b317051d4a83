/** The shape that stands for a task's status. */
export interface StatusGlyph {
  readonly kind: 'backlog' | 'todo' | 'progress' | 'done' | 'cancelled';
  readonly fill: 0 | 0.5 | 0.75 | 1;
}

const ring = (more = '') => `<circle cx="7" cy="7" r="6" fill="none" stroke="currentColor" stroke-width="1.5"${more}/>`;

const disc = (path: string, token: string) =>
  '<circle cx="7" cy="7" r="7" fill="currentColor"/>' +
  `<path d="${path}" fill="none" stroke="var(${token})" stroke-width="1.5" stroke-linecap="round" stroke-linejoin="round"/>`;

const bodies: Readonly<Record<StatusGlyph['kind'], (fill: number) => string>> = {
  backlog: () => ring(' stroke-dasharray="2.2 1.9"'),
  todo: () => ring(),
  progress: (fill) => ring() + progressWedgePath(fill),
  done: () => `<g class="orvu-status-disc">${disc('M4.2 7.2 6.1 9 9.8 5.2', '--orvu-text-on-accent')}</g>`,
  cancelled: () => disc('M4.8 4.8 9.2 9.2M9.2 4.8 4.8 9.2', '--orvu-surface-1'),
};

/** The slice of pie inside the ring, clockwise from the top. */
function progressWedgePath(fill: number): string {
  const angle = fill * 2 * Math.PI;
  const end = `${(7 + 3.5 * Math.sin(angle)).toFixed(3)} ${(7 - 3.5 * Math.cos(angle)).toFixed(3)}`;
  return `<path d="M7 7V3.5A3.5 3.5 0 ${fill > 0.5 ? 1 : 0} 1 ${end}Z" fill="currentColor"/>`;
}

/** The shapes of a glyph in a box of 14 by 14. */
function statusIconBody({ kind, fill }: StatusGlyph): string {
  return bodies[kind](fill);
}

/** A glyph as SVG text. Style sheets colour it by its `data-kind`. */
export function statusIconSvg(glyph: StatusGlyph, size = 14): string {
  const kind = glyph.kind === 'progress' && glyph.fill > 0.5 ? 'review' : glyph.kind;
  return `<svg class="orvu-status-icon" data-kind="${kind}" width="${size}" height="${size}" viewBox="0 0 14 14" aria-hidden="true">${statusIconBody(glyph)}</svg>`;
}
