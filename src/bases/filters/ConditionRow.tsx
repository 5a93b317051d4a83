/*
 * Shows one filter condition as controls that keep no copy of it: a change hands a leaf to
 * `onChange`, and the row is drawn again from its props. Picking a property or an operator sends
 * the leaf through `coerceLeaf` together with the property's type, while a new value replaces the
 * values alone. Which value field appears depends on the operator, the property's options and its
 * type.
 */
import type { ComponentChildren } from 'preact';
import type { FilterLeaf } from '../../bridge/records/bases';
import { numbersOfEveryKeyboard } from '../../shared/controls/numbersOfEveryKeyboard';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { inputTypes } from '../cells/cellEditorFor';
import type { PropertyChoice } from '../columns/propertyChoices';
import { plainOptions, withCurrent } from '../selectOptions';
import { coerceLeaf, filterOperators, operatorArity, operatorLabels } from './filterOperators';

/** What conditions can be about. */
export interface FilterProperties {
  readonly choices: readonly PropertyChoice[];
}

/**
 * Null stands for a property that has no type or isn't among the choices.
 */
function typeOf(property: string, choices: readonly PropertyChoice[]) {
  return choices.find(({ id }) => id === property)?.type ?? null;
}

interface ConditionRowProps extends FilterProperties {
  readonly leaf: FilterLeaf;
  readonly onChange: (leaf: FilterLeaf) => void;
  /** The button that removes the row. */
  readonly remove: ComponentChildren;
}

/** One condition: a property, an operator, and the value that it takes. */
export function ConditionRow({ leaf, choices, onChange, remove }: ConditionRowProps) {
  const { property, op } = leaf;
  const type = typeOf(property, choices);
  // An operator that isn't offered for this type is put in front of the list below, so the select
  // can still show the condition as it stands. With A and B offered and X stored, the choices are
  // X, A, B.
  const offered = filterOperators(property, type);
  return (
    <div class="orvu-base-condition">
      <SelectSetting
        label="Property"
        value={property}
        options={withCurrent(choices, property)}
        onPick={(id) => onChange(coerceLeaf(leaf, id, typeOf(id, choices)))}
      />
      <SelectSetting
        label="Operator"
        value={op}
        options={(offered.includes(op) ? offered : [op, ...offered]).map((id) => ({ id, label: operatorLabels[id] }))}
        onPick={(picked) => onChange(coerceLeaf({ ...leaf, op: picked }, property, type))}
      />
      {operatorArity(op) !== 'none' && <ValueField {...{ leaf, choices, onChange }} />}
      {remove}
    </div>
  );
}

function ValueField({ leaf, choices, onChange }: Omit<ConditionRowProps, 'remove'>) {
  const text = leaf.values.join(', ');
  // The typed text and the stored one can differ: "a," in a list is stored as ["a"] and joins to
  // "a". A plain value prop would take the comma away while the user is typing, so the input gets
  // its text through this ref.
  const field = useFieldValue(text);
  // A list is split at commas and its blank parts are dropped, so "a, , b" gives ["a", "b"] and an
  // empty field gives []. For a single value commas are ordinary text, and an empty field gives
  // [""].
  const isList = operatorArity(leaf.op) === 'many';
  const { options = [] } = choices.find(({ id }) => id === leaf.property) ?? {};
  // The keyboard of a phone adds a blank behind a word that it completes.
  const set = (typed: string) =>
    onChange({ ...leaf, values: isList ? typed.split(',').flatMap((part) => part.trim() || []) : [typed.trim()] });
  // A select picks one value, so operators that take a list go on to the text field even if the
  // property has options.
  if (!isList && options.length > 0) {
    return (
      <SelectSetting
        label="Value"
        value={text}
        options={[{ id: '', label: '' }, ...withCurrent(plainOptions(options), text)]}
        onPick={set}
      />
    );
  }
  const type = typeOf(leaf.property, choices);
  // A list is typed as text even for numbers and dates, because those input types can't hold "1,
  // 2".
  const kind = !isList && (type === 'number' || type === 'date') ? type : 'text';
  return (
    <input
      ref={field}
      {...inputTypes[kind]}
      class="orvu-input mod-sm"
      aria-label="Value"
      placeholder={isList ? 'a, b, c' : 'Value'}
      autocapitalize="off"
      onBeforeInput={kind === 'number' ? numbersOfEveryKeyboard : undefined}
      onInput={({ currentTarget }) => set(currentTarget.value)}
    />
  );
}
