/** Classes that the preview gives to whole lines. */
export const lineClasses = {
  headings: ['orvu-h1', 'orvu-h2', 'orvu-h3', 'orvu-h4', 'orvu-h5', 'orvu-h6'],
  fence: 'orvu-fence',
  /** A line whose source is shown, since the selection touches it. */
  source: 'orvu-src',
} as const;

/** Classes of the marks in a line. */
export const markClasses = {
  /** Hangs in the margin, before the text. */
  rail: 'orvu-mk-rail',
  /** Floats over the text, and takes no room in it. */
  inline: 'orvu-mk-in',
  meta: 'orvu-t-meta',
} as const;

export const embedClass = {
  asset: 'orvu-asset',
  embed: 'orvu-embed',
  notice: 'orvu-embed-notice',
  unresolved: 'orvu-embed-unresolved',
  missing: 'orvu-embed-missing',
  math: 'orvu-math',
  mathBlock: 'orvu-math-block',
} as const;

export const widgetClass = {
  block: 'orvu-w-block',
  table: 'orvu-w-table',
  view: 'orvu-w-view',
  viewHead: 'orvu-w-view-head',
  viewBody: 'orvu-w-view-body',
  viewNote: 'orvu-w-view-note',
  chart: 'orvu-w-chart',
  diagram: 'orvu-w-diagram',
  fenceBar: 'orvu-w-fence-bar',
  taskCta: 'orvu-w-task-cta',
  taskChip: 'orvu-w-task-chip',
  img: 'orvu-w-img',
  task: 'orvu-w-task',
  component: 'orvu-w-component',
  embedLive: 'orvu-w-embed-live',
  chip: 'orvu-url-chip',
  chipCard: 'orvu-url-card',
  chipIcon: 'orvu-url-icon',
  chipLabel: 'orvu-url-label',
  chipHost: 'orvu-url-host',
  chipBody: 'orvu-url-body',
  chipImage: 'orvu-url-image',
} as const;

export const checkboxClass = 'orvu-checkbox';
