/*
 * Shows the type sizes, weights and colours of the design by name. The lists hold only the last
 * part of a custom property name; the components complete it to a var() reference, so what appears
 * is whatever the stylesheet currently defines. No colour or size is written down here, and
 * changing the theme needs no change in the samples.
 */
import type { GallerySection } from '../section';

/**
 * The token lists are constants declared below, so the swatches are wrapped in functions that read
 * them on rendering. Type is a hoisted function and can be named directly.
 */
export const lookSections: readonly GallerySection[] = [
  { title: 'Type', Samples: Type },
  { title: 'Paper and ink', Samples: () => <Swatches tokens={paperAndInk} /> },
  { title: 'Accent', Samples: () => <Swatches tokens={accent} /> },
  { title: 'Tones and status', Samples: () => <Swatches tokens={tones} /> },
  { title: 'Charts', Samples: () => <Swatches tokens={charts} /> },
];

/**
 * The name completes --orvu-fs- and the weight completes --orvu-w-, so the entry ui is drawn with
 * --orvu-fs-ui and --orvu-w-text. Both must match properties in the stylesheet, which the compiler
 * cannot check.
 */
const sizes = [
  { name: 'head', weight: 'head', sample: 'Putting the garden to bed' },
  { name: 'title', weight: 'strong', sample: 'Titles of bars, sheets and dialogs' },
  { name: 'field', weight: 'text', sample: 'Whatever is typed into' },
  { name: 'ui', weight: 'text', sample: 'Rows, buttons and menus' },
  { name: 'meta', weight: 'label', sample: 'Second lines, chips and captions' },
  { name: 'mark', weight: 'strong', sample: 'Day names and badges' },
] as const;

function Type() {
  return (
    <div class="gallery-stack">
      {sizes.map(({ name, weight, sample }) => (
        <p key={name} style={{ fontSize: `var(--orvu-fs-${name})`, fontWeight: `var(--orvu-w-${weight})` }}>
          {sample}
        </p>
      ))}
      <p>
        <span class="orvu-mono">code</span>, <kbd class="orvu-kbd">Ctrl+S</kbd>,{' '}
        <span class="orvu-path">Garden/Lists</span>, <span class="orvu-tnum">14:05</span>
      </p>
    </div>
  );
}

const paperAndInk = [
  'surface-1',
  'surface-2',
  'surface-3',
  'surface-raised',
  'fill',
  'fill-press',
  'well',
  'scrim',
  'text-1',
  'text-2',
  'text-3',
  'border-control',
];
const accent = ['accent-text', 'accent-mark', 'accent-solid', 'accent-subtle', 'accent-border', 'accent-wash'];
/**
 * Four tones with two variants make 8 names, from danger-text and danger-subtle to info-subtle;
 * the five statuses bring the list to 13.
 */
const tones = [
  ...['danger', 'warning', 'success', 'info'].flatMap((tone) => [`${tone}-text`, `${tone}-subtle`]),
  ...['backlog', 'todo', 'progress', 'review', 'done'].map((status) => `status-${status}`),
];
/**
 * Counts from one, as the index starts at zero: chart-1 to chart-8.
 */
const charts = Array.from({ length: 8 }, (_, index) => `chart-${index + 1}`);

/**
 * The colour is handed over in the custom property --swatch, and the stylesheet decides how to
 * paint it. The token is both key and caption, so a list must not name one twice.
 */
function Swatches({ tokens }: { readonly tokens: readonly string[] }) {
  return (
    <div class="gallery-swatches">
      {tokens.map((token) => (
        <span key={token}>
          <i style={{ '--swatch': `var(--orvu-${token})` }} />
          {token}
        </span>
      ))}
    </div>
  );
}
