import { type ValueLine, valueLines, valueText } from '../../bridge/frontmatterValues';
import type { FrontmatterValue } from '../../bridge/records/vault';
import { Icon } from '../../shared/icons/Icon';

interface ValueProps {
  readonly propKey: string;
  readonly value: FrontmatterValue;
}

function outline(value: FrontmatterValue): readonly ValueLine[] {
  if (value.t !== 'list') return valueLines(value);
  return value.v.flatMap((item, index) => [{ text: `${index + 1}.`, depth: 0 }, ...valueLines(item, 1)]);
}

/** A record, or a list of records, as an outline. */
export function ObjectValueView({ propKey, value }: ValueProps) {
  return (
    // biome-ignore lint/a11y: lines of text, not the fields of a form
    <div class="orvu-prop-object" role="group" aria-label={propKey} aria-readonly="true">
      {outline(value).map(({ text, depth }, line) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines repeat, and hold no state
        <div key={line} class="orvu-prop-object-line" data-depth={depth} style={{ '--depth': depth }}>
          {text}
        </div>
      ))}
    </div>
  );
}

/** A value that belongs to another tool. */
export function ReadOnlyValue({ propKey, value }: ValueProps) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: it wraps and holds a glyph, which an input can't
    <span
      class="orvu-prop-readonly"
      role="textbox"
      tabIndex={0}
      aria-readonly="true"
      aria-label={`${propKey} (read-only)`}
      title="Written by an external tool; edit the YAML block if you must"
    >
      {valueText(value) || 'Empty'}
      <Icon name="lock" size={12} />
    </span>
  );
}
