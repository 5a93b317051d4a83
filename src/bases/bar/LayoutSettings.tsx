/*
 * Builds the rows of settings that belong to the layout of a view. Small builders turn a label, a
 * key of the view and its current value into a control, and each control writes through `set`. The
 * rows are then put in a table by kind, and the entry of the effective kind is returned. Nothing
 * is held here: the controls show what `tab` says, or a default where it says nothing.
 */
import type { ComponentChildren } from 'preact';
import type { BaseViewConfig, ViewKind } from '../../bridge/records/bases';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { SwitchRow } from '../../shared/controls/SwitchRow';
import { TextSetting } from '../../shared/controls/TextSetting';
import { preferences } from '../../state/settings/preferences';
import { valueKinds } from '../../state/vault/propertyTypes';
import type { PropertyChoice } from '../columns/propertyChoices';
import { effectiveViewKind } from '../kinds/layouts';
import { labelledOptions, noneOption, plainOptions, type SelectOption, withCurrent } from '../selectOptions';
import { BaseSettingRow } from './BaseSettingRow';
import { boardColumnWidthRange, cardSizeRange, type SizeRange, SizeSlider, tileSizeRange } from './SizeSlider';

const rowHeightLabels = { compact: 'Compact', normal: 'Normal', tall: 'Tall', extra: 'Extra tall' };
const listMarkerLabels = { bullets: 'Bullets', numbers: 'Numbers', none: 'None' };
const imageFitLabels = { cover: 'Cover', contain: 'Contain' };
const imageAspectRatios = [0.5, 0.75, 1, 1.25, 1.5, 2];

interface LayoutSettingsProps {
  readonly tab: BaseViewConfig;
  readonly choices: readonly PropertyChoice[];
  readonly disabled: boolean;
  /** Sets a key of the view; null removes it. */
  readonly set: (key: string, value: unknown) => void;
}

/** The settings that only some layouts have. */
export function LayoutSettings({ tab, choices, disabled, set }: LayoutSettingsProps) {
  // Keyed by label, since rows are placed in arrays. Two rows of one layout therefore must not
  // share a label.
  const row = (label: string, control: ComponentChildren) => (
    <BaseSettingRow key={label} label={label}>
      {control}
    </BaseSettingRow>
  );
  // The common base of `choice` and `property`. It deals in strings, so a caller with another type
  // converts on both sides.
  const select = (label: string, value: string, options: readonly SelectOption[], onPick: (id: string) => void) =>
    row(label, <SelectSetting {...{ label, value, options, disabled, onPick }} />);
  const choice = (label: string, key: string, value: string, labels: Readonly<Record<string, string>>) =>
    select(label, value, withCurrent(labelledOptions(labels), value), (id) => set(key, id));
  // An empty id stands for no property: null is shown as '', and a picked '' goes out as null,
  // which removes the key.
  const property = (label: string, key: string, value: string | null, offered: readonly SelectOption[]) =>
    select(label, value ?? '', [noneOption, ...withCurrent(offered, value)], (id) => set(key, id || null));
  // Switching off removes the key instead of storing false, so the view keeps only what departs
  // from the default.
  const toggle = (label: string, key: string, checked: boolean) =>
    row(label, <SwitchRow {...{ label, checked, disabled }} onChange={(isOn) => set(key, isOn || null)} />);
  const slider = (label: string, key: string, value: number | null, range: SizeRange) => (
    <SizeSlider key={label} {...{ label, value, range, disabled }} onCommit={(pixels) => set(key, pixels)} />
  );

  // Options are strings, so the number becomes one here and `Number(id)` turns it back on a pick.
  // A view without a ratio shows 1.
  const ratio = String(tab.image_aspect_ratio ?? 1);
  const ratios = withCurrent(plainOptions(imageAspectRatios.map(String)), ratio);
  const covers = [
    property('Image property', 'image', tab.image, choices),
    choice('Image fit', 'imageFit', tab.image_contain ? 'contain' : 'cover', imageFitLabels),
    select('Image aspect ratio', ratio, ratios, (id) => set('imageAspectRatio', Number(id))),
  ];
  // Properties whose type maps to date values, followed by two file times. A property without a
  // type is left out.
  const dates = [
    ...choices.filter(({ type }) => type && valueKinds[type] === 'date'),
    ...plainOptions(['file.ctime', 'file.mtime']),
  ];
  const separator = tab.separator ?? '';
  // Text equal to the stored separator writes nothing, and emptied text removes the key. The
  // placeholder is never written as a value.
  const setSeparator = (text: string) => text !== separator && set('separator', text || null);

  // All entries are built on every render, whichever kind is shown, so building one must have no
  // side effects. A kind without an entry, such as a chart, gives an empty fragment. A table
  // without a row height shows the one from the preferences, which enters the view only when
  // picked.
  const rows: Readonly<Partial<Record<ViewKind['kind'], ComponentChildren>>> = {
    table: choice('Row height', 'rowHeight', tab.row_height ?? preferences.value.basesRowHeight, rowHeightLabels),
    cards: [slider('Card size', 'cardSize', tab.card_size, cardSizeRange), ...covers],
    gallery: [slider('Card size', 'cardSize', tab.card_size, tileSizeRange), ...covers],
    kanban: [
      slider('Column width', 'columnWidth', tab.column_width, boardColumnWidthRange),
      toggle('Hide empty columns', 'hideEmptyColumns', tab.hide_empty_columns),
      ...covers,
    ],
    list: [
      choice('Markers', 'markers', tab.markers ?? 'none', listMarkerLabels),
      toggle('Indent properties', 'indentProperties', tab.indent_properties),
      row(
        'Separator',
        <TextSetting label="Separator" placeholder="," value={separator} disabled={disabled} onCommit={setSeparator} />,
      ),
    ],
    calendar: property('Date property', 'dateProperty', tab.date_property, dates),
  };
  return <>{rows[effectiveViewKind(tab.kind).kind]}</>;
}
