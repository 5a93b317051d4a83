/*
 * Draws one small set of rows in each layout a base can have, and a list of findings below it. The
 * rows, the tab settings and the schema are constants shared by all layouts. `Sample` adds the
 * kind to both the view and the tab, so the two agree and a difference on screen comes from the
 * layout alone. Nothing is written back.
 */
import { Diagnostics } from '../../../../src/bases/Diagnostics';
import { Layout } from '../../../../src/bases/kinds/Layout';
import type { BaseViewConfig, EvaluatedView, ViewKind } from '../../../../src/bridge/records/bases';
import type { PropertySchema } from '../../../../src/bridge/records/schema';
import type { GallerySection } from '../section';

/**
 * `kind` serves as the key in `Layouts`, so it has to stay unique: a second plugin entry would
 * need another key.
 */
const kinds: readonly ViewKind[] = [
  ...(['table', 'cards', 'list', 'gallery', 'kanban', 'calendar'] as const).map((kind) => ({ kind })),
  { kind: 'plugin', id: 'map', owner: null, approximate_as: null },
];

export const baseSections: readonly GallerySection[] = [
  { title: 'Base: layouts', Samples: Layouts },
  { title: 'Base: diagnostics', Samples: Findings },
];

const schema: PropertySchema = {
  properties: { season: { type: 'select', options: ['spring', 'autumn'] }, minutes: { type: 'number' } },
  inference: { order: [], date_pattern: '', datetime_pattern: '' },
};

/**
 * Cells follow the order of `columns`. `images` and `dates` run parallel to `rows`, and
 * `row_indices` points into it, so a new row needs an entry in each. The summary of 130 is 55 +
 * 75: the toast has no minutes and adds nothing.
 */
const view: Omit<EvaluatedView, 'kind'> = {
  columns: [
    { id: 'file.name', display_name: 'Dish', width: null, summary: null },
    { id: 'note.season', display_name: 'Season', width: null, summary: null },
    { id: 'note.minutes', display_name: 'Minutes', width: null, summary: 130 },
    { id: 'note.tags', display_name: 'Tags', width: null, summary: null },
  ],
  rows: [
    { path: 'Bean soup.md', cells: ['Bean soup', 'autumn', 55, ['hut', 'soup']] },
    { path: 'Pear cake.md', cells: ['Pear cake', 'autumn', 75, ['baking']] },
    { path: 'Toast.md', cells: ['Toast', null, null, []] },
  ],
  total: 3,
  groups: [
    { key: 'autumn', count: 2, row_indices: [0, 1], summaries: [] },
    { key: null, count: 1, row_indices: [2], summaries: [] },
  ],
  images: [{ kind: 'colour', value: 'darkseagreen' }, { kind: 'colour', value: 'burlywood' }, null],
  image: null,
  image_contain: false,
  dates: ['2026-10-07', '2026-10-18', null],
  date: 'note.cooked',
  diagnostics: [],
};

const tab: Omit<BaseViewConfig, 'kind'> = {
  name: 'Dinner',
  type_raw: '',
  filters: null,
  order: null,
  sort: [],
  group_by: { property: 'note.season', descending: false },
  limit: null,
  summaries: [],
  column_size: [],
  image: null,
  image_contain: false,
  date_property: null,
  row_height: null,
  card_size: 140,
  image_aspect_ratio: 2,
  markers: 'bullets',
  separator: null,
  indent_properties: true,
  column_width: null,
  hide_empty_columns: false,
  column_order: null,
};

function Layouts() {
  return kinds.map((kind) => <Sample key={kind.kind} kind={kind} />);
}

/**
 * The view is inert and its callbacks do nothing, so a press can't alter the constants that the
 * other layouts share.
 */
function Sample({ kind }: { readonly kind: ViewKind }) {
  return (
    <div class="orvu-base-host" inert>
      <div class="orvu-base">
        <div class="orvu-base-body">
          <Layout
            view={{ ...view, kind }}
            tab={{ ...tab, kind }}
            schema={schema}
            onWrite={() => false}
            onNew={() => {}}
          />
        </div>
      </div>
    </div>
  );
}

/**
 * One finding has a line and the other has none, to show both forms.
 */
function Findings() {
  const items = [
    { code: 'base_expression', message: 'The formula "pace" names itself', line: 4 },
    { code: 'base_divergence', message: 'A map is drawn as a table here' },
  ];
  return <Diagnostics items={items} show="all" defaultOpen />;
}
