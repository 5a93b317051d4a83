/*
 * Shows list rows, first a handful of fixed ones and then a list of 50,000 of which only a window
 * is in the DOM. The window comes from a shared hook that says which rows to draw and how much
 * space to leave above and below. The long list is exported because the dialog samples fill their
 * bodies with it.
 */
import { Icon } from '../../../../src/shared/icons/Icon';
import { useRowWindow } from '../../../../src/shared/windowedList/useRowWindow';
import type { GallerySection } from '../section';

export const listSections: readonly GallerySection[] = [
  { title: 'Rows', Samples: Rows },
  { title: 'Long list: 50,000 rows', Samples: LongList },
];

const rows = [
  { icon: 'leaf', label: 'Putting the garden to bed', path: 'Garden' },
  { icon: 'table', label: 'Seed box', path: 'Garden/Lists' },
  { icon: 'emoji:🍲', label: 'Bean soup for the hut', path: 'Kitchen/Soups and stews/For many' },
  { icon: 'file-text', label: 'What the neighbours grow, and when they water it', path: 'Garden' },
] as const;

/**
 * The label sets dir to auto, so its direction follows its own first strong letter and not the
 * page. It also serves as the key, so labels must differ.
 */
function Rows() {
  return (
    <div class="gallery-flush">
      {rows.map(({ icon, label, path }) => (
        <button key={label} type="button" class="orvu-list-row">
          <Icon name={icon} />
          <span class="orvu-row-label" dir="auto">
            {label}
          </span>
          <span class="orvu-path">{path}</span>
        </button>
      ))}
    </div>
  );
}

function LongList() {
  return (
    <div class="gallery-list gallery-flush">
      <ManyRows />
    </div>
  );
}

/**
 * The hook gets one group of 50,000 rows, which is why only the first slice is read.
 */
export function ManyRows() {
  const { root, slices } = useRowWindow([50_000], false);
  // While there is no slice the defaults give a count of 0, so neither rows nor padding are drawn.
  const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[0] ?? {};
  // The first index counts from zero and the names from one: first 100 and count 3 give notes 101,
  // 102 and 103. The number is also the key, so a row that stays in the window keeps its element
  // while the window moves.
  const numbers = Array.from({ length: count }, (_, index) => first + index + 1);
  return (
    <div ref={root}>
      <div data-orvu-win="0">
        {padTop > 0 && <div data-orvu-win-pad style={{ height: `${padTop}px` }} />}
        {numbers.map((number) => (
          <div key={number} class="orvu-list-row">
            <Icon name="file-text" />
            <span class="orvu-row-label">Note {number}</span>
          </div>
        ))}
        {padBottom > 0 && <div data-orvu-win-pad style={{ height: `${padBottom}px` }} />}
      </div>
    </div>
  );
}
