/*
 * Condenses the properties of a note into a single button with a few chips. Each entry is turned
 * into a text by the function that `summaries` holds for its type, and an empty text drops the
 * entry. For a task some keys move to the front; then hidden keys are taken out, and chips past
 * the limit become a number. A count of the problems stands before the chips.
 */
import type { ComponentChildren, VNode } from 'preact';
import { valueText, valueTexts } from '../../bridge/frontmatterValues';
import { linkDisplayName } from '../../bridge/noteNames';
import type { PropertySchema } from '../../bridge/records/schema';
import type { FrontmatterValue, PropertyProblem } from '../../bridge/records/vault';
import { shortDateText } from '../../shared/dates/dayLabels';
import { Icon } from '../../shared/icons/Icon';
import { pluralize } from '../../shared/text/countTexts';
import { type FoundType, propertyTypeOf } from '../../state/vault/propertyTypes';
import { typeWithLinks } from './typeWithLinks';

/** Chips of a summary, and items of one chip, before the rest is only counted. */
const summaryChipLimit = 4;
const summaryListItemLimit = 3;

/** What the head of the page shows already. */
const summaryHiddenKeys: readonly string[] = ['sticker', 'banner', 'banner_y'];

/** What comes first for a task. */
const taskSummaryKeys: readonly string[] = ['status', 'due', 'priority'];

/** One property of a summary. */
function PropsChip({ propKey, text, children }: { propKey: string; text: string; children?: ComponentChildren }) {
  return (
    <span class="orvu-props-chip" title={`${propKey}: ${text}`}>
      {children ?? text}
    </span>
  );
}

/** The value in full, and what the chip shows where that is something else. An empty text makes no chip. */
type Summarise = (value: FrontmatterValue, key: string) => readonly [text: string, shown?: ComponentChildren];

const asText: Summarise = (value) => [valueText(value)];

/**
 * An empty text stops at `&&`, so shortDateText never gets one and the property makes no chip.
 */
const asDate: Summarise = (value) => [valueText(value) && shortDateText(valueText(value))];

function asList(label: (item: string) => string): Summarise {
  return (value) => {
    const items = valueTexts(value).map(label);
    const more = items.length - summaryListItemLimit;
    // The first text names all items, for the tooltip. The chip is shorter: five items a to e show
    // as "a b c +2", while three show as "a b c" with nothing added.
    return [items.join(', '), items.slice(0, summaryListItemLimit).join(' ') + (more > 0 ? ` +${more}` : '')];
  };
}

/**
 * The Record type demands an entry for each FoundType, so a new type doesn't compile until it has
 * a summary here.
 */
const summaries: Readonly<Record<FoundType, Summarise>> = {
  text: asText,
  select: asText,
  object: asText,
  objects: asText,
  // Only a ticked box makes a chip, showing its name beside a check mark. Any other value gives an
  // empty text, which drops the chip.
  checkbox: (value, key) => [
    value.t === 'bool' && value.v ? 'true' : '',
    <>
      <Icon name="check" size={13} />
      {key}
    </>,
  ],
  // A bare number would not say what it measures, so the chip carries the key too: 3 under
  // "effort" reads "effort 3".
  number: (value, key) => [valueText(value), `${key} ${valueText(value)}`],
  date: asDate,
  datetime: asDate,
  link: (value) => [linkDisplayName(valueText(value))],
  list: asList((item) => item),
  multiselect: asList((item) => item),
  tags: asList((tag) => `#${tag.replace(/^#/, '')}`),
  links: asList(linkDisplayName),
};

/** A property in a few words; null for one that says nothing. */
function summaryChipFor(key: string, value: FrontmatterValue, schema: PropertySchema): VNode | null {
  // The type found for the entry passes through typeWithLinks together with the value, and the
  // result picks the function. `shown` is undefined for most kinds of text, and PropsChip then
  // shows the text itself.
  const [text, shown] = summaries[typeWithLinks(value, propertyTypeOf(key, value, schema))](value, key);
  if (text === '') return null;
  return (
    <PropsChip key={key} propKey={key} text={text}>
      {shown}
    </PropsChip>
  );
}

type Entry = readonly [key: string, value: FrontmatterValue];

interface PropertySummaryProps {
  readonly entries: readonly Entry[];
  readonly schema: PropertySchema;
  readonly isTask: boolean;
  readonly diagnostics: readonly PropertyProblem[];
  readonly onExpand: () => void;
}

/** The properties of a note, folded into one line. */
export function PropertySummary({ entries, schema, isTask, diagnostics, onExpand }: PropertySummaryProps) {
  // Follows the order of taskSummaryKeys, not that of the note: with tags, due and status in the
  // file, status and due come first and tags after them.
  const first = isTask ? taskSummaryKeys.flatMap((name) => entries.filter(([key]) => key === name)) : [];
  // The Set compares by identity. `first` holds the very same pairs as `entries`, so the keys
  // moved to the front don't appear twice; copies of the pairs would. Entries without a chip are
  // gone before the limit applies, so seven chips show four and "+3".
  const chips = [...new Set([...first, ...entries])]
    .filter(([key]) => !summaryHiddenKeys.includes(key))
    .flatMap(([key, value]) => summaryChipFor(key, value, schema) ?? []);
  // Counts all entries, also the hidden keys and those that made no chip, so it can exceed the
  // chips and the "+" number together.
  const title = `Show all ${pluralize(entries.length, 'property', 'properties')}`;
  return (
    <button type="button" class="orvu-props-summary" title={title} onClick={onExpand}>
      {diagnostics.length > 0 && (
        <span class="orvu-props-chip mod-warning">
          <Icon name="circle-alert" size={13} />
          {pluralize(diagnostics.length, 'issue')}
        </span>
      )}
      {chips.slice(0, summaryChipLimit)}
      {chips.length > summaryChipLimit && <span class="orvu-props-more">+{chips.length - summaryChipLimit}</span>}
    </button>
  );
}
