/*
 * Draws one property as icon, name, value and actions. Everything but `editable` and `onRemove`
 * travels on whole as `field`, to the editor or to the plain text view, while `effective` sets the
 * icon and the wording of the tooltip. The button that removes it needs an editable row, a
 * property that isn't read-only, and one that the note really has.
 */
import { Icon } from '../../shared/icons/Icon';
import { PropertyValueEditor, PropertyValueText } from './PropertyValueEditor';
import type { PropertyEditorProps } from './propertyField';
import { propertyTypeIcons } from './propertyTypeIcons';

interface PropertyRowProps extends PropertyEditorProps {
  /** Else the value is only read. */
  readonly editable: boolean;
  readonly onRemove: () => void;
}

/** One property: the glyph of its type, its name, its value, and a way to remove it. */
export function PropertyRow({ editable, onRemove, ...field }: PropertyRowProps) {
  const { propKey, effective, unset } = field;
  // Undefined without a spec, which counts as not read-only. Here it adds a class and a word and
  // takes away the remove button; the editor gets the same spec through `field`.
  const isReadOnly = field.spec?.readonly;
  const classes = ['orvu-prop', !effective.declared && 'is-inferred', isReadOnly && 'is-readonly', unset && 'is-unset'];
  const facts = [
    effective.type,
    isReadOnly && 'read-only',
    effective.declared ? 'declared' : 'inferred',
    unset && 'not set',
  ];
  // The parts that don't apply are falsy and drop out: a declared, read-only date that is set
  // gives "date · read-only · declared".
  const tooltip = facts.filter(Boolean).join(' · ');
  return (
    <div class={classes.filter(Boolean).join(' ')}>
      <span class="orvu-prop-icon" title={tooltip}>
        <Icon name={propertyTypeIcons[effective.type]} />
      </span>
      <span class="orvu-prop-key" title={tooltip}>
        {propKey}
      </span>
      <div class="orvu-prop-value" data-type={effective.type}>
        {editable ? <PropertyValueEditor {...field} /> : <PropertyValueText {...field} />}
      </div>
      <div class="orvu-prop-actions">
        {editable && !isReadOnly && !unset && (
          <button
            type="button"
            class="orvu-btn mod-icon mod-ghost mod-danger"
            title={`Remove ${propKey}`}
            onClick={onRemove}
          >
            <Icon name="trash-2" size={14} />
          </button>
        )}
      </div>
    </div>
  );
}
