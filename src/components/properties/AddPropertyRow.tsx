/*
 * Draws the row for a property that does not exist yet and passes the finished key and value to
 * onWrite. The trimmed name picks the field: an existing property of the note brings its own value
 * and type, any other name gets an empty field. That field decides the icon and the editor. Both a
 * successful write and a cancel set isOver, which shuts the row for whatever its editor still
 * hands over afterwards.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { PropertySchema } from '../../bridge/records/schema';
import type { PropertyValue } from '../../bridge/records/vault';
import { keepFocus } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import { isImeKey } from '../../shared/keyboard';
import { PropertyValueEditor } from './PropertyValueEditor';
import { emptyField, type PropertyField } from './propertyField';
import { propertyTypeIcons } from './propertyTypeIcons';
import { Suggestions } from './Suggestions';

interface AddPropertyRowProps {
  readonly path: string;
  readonly schema: PropertySchema;
  /** The properties that the note has. */
  readonly fields: readonly PropertyField[];
  /** Answers whether the property was written. The row stays when not. */
  readonly onWrite: (key: string, value: PropertyValue) => boolean;
  readonly onCancel: () => void;
}

const listId = 'orvu-prop-declared';

/** The row of a property that is being added: first its name, then the field for its type. */
export function AddPropertyRow({ path, schema, fields, onWrite, onCancel }: AddPropertyRowProps) {
  const [name, setName] = useState('');
  const nameField = useRef<HTMLInputElement>(null);
  const valueCell = useRef<HTMLDivElement>(null);
  // Runs once, after the input is in the document and before the browser paints, so the name can
  // be typed at once.
  useLayoutEffect(() => nameField.current?.focus(), []);
  // Chromium lets a field that is removed hand over its text.
  const isOver = useRef(false);
  const write = (key: string, value: PropertyValue) => {
    // Once the row is over, `||=` skips onWrite, so a value handed over late is not written a
    // second time, and the editor still gets true. A refused write leaves the flag false, and the
    // next try goes through to onWrite.
    isOver.current ||= onWrite(key, value);
    return isOver.current;
  };
  const cancel = () => {
    // Has to come before onCancel, which may take the row away: an editor that hands over its text
    // during the removal then finds the row over, and the text is dropped.
    isOver.current = true;
    onCancel();
  };
  const fieldOf = (key: string) => fields.find(({ propKey }) => propKey === key);
  // A name that the note has brings its value, which would otherwise be replaced unseen.
  const field = fieldOf(name.trim()) ?? emptyField(name.trim(), 'text', path, schema);
  const { type } = field.effective;
  const onNameKey = (event: KeyboardEvent) => {
    if (event.key === 'Escape') cancel();
    // An Enter that belongs to an input method confirms the composed text and must not move the
    // focus on.
    if (event.key !== 'Enter' || isImeKey(event)) return;
    event.preventDefault();
    // While the name is empty the cell holds only the hint, so nothing matches and the focus stays
    // in the name field.
    valueCell.current?.querySelector<HTMLElement>('input, select')?.focus();
  };

  return (
    <div class="orvu-prop mod-new">
      <span class="orvu-prop-icon" title={`${type} · new`}>
        <Icon name={propertyTypeIcons[type]} />
      </span>
      <input
        ref={nameField}
        class="orvu-input mod-sm"
        placeholder="Name"
        aria-label="New property name"
        autocapitalize="off"
        enterkeyhint="next"
        list={listId}
        value={name}
        onInput={(event) => setName(event.currentTarget.value)}
        onKeyDown={onNameKey}
      />
      <div ref={valueCell} class="orvu-prop-value" data-type={type}>
        {field.propKey === '' ? (
          <span class="orvu-prop-hint">Name it, then give it a value</span>
        ) : (
          <PropertyValueEditor {...field} onWrite={(value) => write(field.propKey, value)} />
        )}
      </div>
      <div class="orvu-prop-actions">
        <button
          type="button"
          class="orvu-btn mod-icon mod-ghost"
          title="Cancel"
          onMouseDown={keepFocus}
          onClick={cancel}
        >
          <Icon name="x" size={14} />
        </button>
      </div>
      <Suggestions id={listId} texts={Object.keys(schema.properties).filter((key) => !fieldOf(key))} />
    </div>
  );
}
