/** Every choice of how a card or an edge looks, for the menus and for the format panel. */

export interface StyleOption {
  /** What is stored; undefined for the default, which never is. */
  readonly value: string | undefined;
  /** In menus. */
  readonly label: string;
  /** In the format panel, which has less room. */
  readonly panelLabel: string;
  /**
   * Left undefined where the text alone tells the choices apart, as in the border and line lists.
   */
  readonly icon: string | undefined;
}

/**
 * `panelLabel` falls back to `label`: option('dashed', 'Dashed') gives "Dashed" in both places and
 * no icon. An icon comes after it, so whoever passes one has to pass the panel label too, even
 * when it is the same word.
 */
function option(value: string | undefined, label: string, panelLabel = label, icon?: string): StyleOption {
  return { value, label, panelLabel, icon };
}

/**
 * The values are digits held as strings, so compare with '1' and not with 1. Unlike the lists
 * below, this one has no entry for the default.
 */
export const colourPresets: readonly { readonly value: string; readonly label: string }[] = [
  { value: '1', label: 'Red' },
  { value: '2', label: 'Orange' },
  { value: '3', label: 'Yellow' },
  { value: '4', label: 'Green' },
  { value: '5', label: 'Cyan' },
  { value: '6', label: 'Purple' },
];

/**
 * The entry with undefined stands for a card without a stored shape. Giving it a string would
 * leave such cards without a matching choice.
 */
export const cardShapeOptions: readonly StyleOption[] = [
  option(undefined, 'Rectangle', 'Default', 'square'),
  option('pill', 'Pill', 'Pill', 'pill'),
  option('diamond', 'Diamond', 'Diamond', 'diamond'),
  option('parallelogram', 'Parallelogram', 'Parallelogram', 'rectangle-horizontal'),
  option('circle', 'Circle', 'Circle', 'circle'),
  option('predefined-process', 'Predefined process', 'Process', 'columns-3'),
  option('document', 'Document', 'Document', 'file'),
  option('database', 'Database', 'Database', 'database'),
];

/**
 * "None" in the panel is the stored value 'invisible', not the absence of a value: that is
 * "Solid".
 */
export const cardBorderOptions: readonly StyleOption[] = [
  option(undefined, 'Solid'),
  option('dashed', 'Dashed'),
  option('dotted', 'Dotted'),
  option('invisible', 'Invisible', 'None'),
];

export const textAlignOptions: readonly StyleOption[] = [
  option(undefined, 'Left', 'Left', 'text-align-start'),
  option('center', 'Center', 'Center', 'text-align-center'),
  option('right', 'Right', 'Right', 'text-align-end'),
];

export const edgeLineOptions: readonly StyleOption[] = [
  option(undefined, 'Solid'),
  option('long-dashed', 'Long dashes', 'Long'),
  option('short-dashed', 'Short dashes', 'Short'),
  option('dotted', 'Dotted'),
];

export const edgeRouteOptions: readonly StyleOption[] = [
  option(undefined, 'Curved', 'Curve', 'spline'),
  option('direct', 'Straight', 'Direct', 'minus'),
  option('square', 'Square', 'Square', 'route'),
  option('a-star', 'Around cards', 'Smart', 'waypoints'),
];

/**
 * Icon names don't follow the stored values: 'diamond' takes the icon 'diamond-plus', because
 * 'diamond' is the icon of 'diamond-outline'.
 */
export const arrowheadOptions: readonly StyleOption[] = [
  option(undefined, 'Triangle', 'Triangle', 'play'),
  option('triangle-outline', 'Triangle outline', 'Outline', 'triangle'),
  option('thin-triangle', 'Thin triangle', 'Thin', 'chevron-right'),
  option('halved-triangle', 'Half triangle', 'Halved', 'move-right'),
  option('diamond', 'Diamond', 'Diamond', 'diamond-plus'),
  option('diamond-outline', 'Diamond outline', 'Diamond outline', 'diamond'),
  option('circle', 'Circle', 'Circle', 'circle-dot'),
  option('circle-outline', 'Circle outline', 'Circle outline', 'circle'),
  option('blunt', 'Blunt', 'Blunt', 'minus'),
];

/**
 * `as const` keeps each `algo` a literal type, so code that takes one can be checked against
 * exactly these names.
 */
export const layoutOptions = [
  { algo: 'tree', label: 'Tree', icon: 'network' },
  { algo: 'layered', label: 'Layered', icon: 'rows-3' },
  { algo: 'grid', label: 'Grid', icon: 'layout-grid' },
] as const;

/** What all items agree on; null when they differ or there are none. */
export function commonValue<Item, Value>(items: readonly Item[], read: (item: Item) => Value): Value | null {
  // A Set compares objects by identity, so `read` should return a string, a number or undefined.
  // Two equal but separate objects would count as different.
  const values = new Set(items.map(read));
  // Undefined is a real answer here, apart from null: two items without a style give undefined,
  // which is the default option, while 'dashed' and undefined give two values and so null. An
  // empty list gives a set of size 0, and null as well.
  return values.size === 1 ? ([...values][0] as Value) : null;
}
