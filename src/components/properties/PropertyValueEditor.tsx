import type { ComponentType } from 'preact';
import { useState } from 'preact/hooks';
import { valueText } from '../../bridge/frontmatterValues';
import { eitherDecimalMark } from '../../shared/controls/decimalMark';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { formatDateLike } from '../../shared/dates/formatDateLike';
import { Icon } from '../../shared/icons/Icon';
import { openAppLink } from '../../state/appLinks';
import type { FoundType } from '../../state/vault/propertyTypes';
import { ListEditor } from './ListEditor';
import { OpeningChip } from './OpeningChip';
import type { PropertyEditorProps } from './propertyField';
import { ObjectValueView, ReadOnlyValue } from './readOnlyValues';
import { typeWithLinks } from './typeWithLinks';

function InvalidValue({ text }: { readonly text: string }) {
  return (
    <span class="orvu-chip is-invalid mod-plain">
      <span class="orvu-chip-label">{text}</span>
    </span>
  );
}

function TextEditor({ propKey, value, onWrite }: PropertyEditorProps) {
  // A field drops line breaks, and would join the words around them.
  const text = valueText(value).replace(/[\r\n]+/g, ' ');
  return (
    <>
      {text.startsWith('orvu://mail/') && (
        <OpeningChip title={text} onOpen={() => openAppLink(text, '')}>
          <Icon name="mail-open" />
          Open email
        </OpeningChip>
      )}
      <input
        ref={useFieldValue(text)}
        type="text"
        class="orvu-input mod-sm"
        dir="auto"
        aria-label={propKey}
        placeholder="Empty"
        enterkeyhint="done"
        onChange={(event) => onWrite(event.currentTarget.value.trim() || null)}
      />
    </>
  );
}

function NumberEditor({ propKey, value, spec, onWrite }: PropertyEditorProps) {
  const [isInvalid, setInvalid] = useState(false);
  return (
    <input
      ref={useFieldValue(valueText(value).trim())}
      type="number"
      class="orvu-input mod-sm orvu-tnum"
      aria-label={propKey}
      aria-invalid={isInvalid || undefined}
      placeholder="Empty"
      min={spec?.min}
      max={spec?.max}
      step="any"
      onBeforeInput={eitherDecimalMark}
      onChange={({ currentTarget: field }) => {
        // What is no number reads as an empty field, and must not remove the property.
        setInvalid(field.validity.badInput);
        if (!field.validity.badInput) onWrite(field.value === '' ? null : field.valueAsNumber);
      }}
    />
  );
}

function DateEditor({ propKey, value, effective, onWrite }: PropertyEditorProps) {
  const hasTime = effective.type === 'datetime';
  const text = valueText(value);
  return (
    <input
      ref={useFieldValue(hasTime ? text.replace(' ', 'T').slice(0, 16) : text)}
      type={hasTime ? 'datetime-local' : 'date'}
      class="orvu-input mod-sm"
      aria-label={propKey}
      onChange={({ currentTarget: field }) => {
        // Half a date reads as none.
        if (!field.validity.badInput) onWrite(formatDateLike(text, field.value.trim()) || null);
      }}
    />
  );
}

function CheckboxEditor({ propKey, value, onWrite }: PropertyEditorProps) {
  const isInvalid = value.t !== 'bool' && value.t !== 'null';
  return (
    <label class="orvu-check-label">
      <input
        type="checkbox"
        class="orvu-checkbox"
        aria-label={propKey}
        checked={value.t === 'bool' && value.v}
        indeterminate={isInvalid}
        onChange={(event) => onWrite(event.currentTarget.checked)}
      />
      {isInvalid && <InvalidValue text={valueText(value)} />}
    </label>
  );
}

function SelectEditor({ propKey, value, options, onWrite }: PropertyEditorProps) {
  const text = valueText(value);
  const isInvalid = text !== '' && !options.includes(text);
  const choices = [{ id: '', label: 'Empty' }, ...options.map((id) => ({ id, label: id }))];
  return (
    <>
      <SelectSetting
        label={propKey}
        value={isInvalid ? '' : text}
        options={choices}
        onPick={(id) => onWrite(id || null)}
      />
      {isInvalid && <InvalidValue text={text} />}
    </>
  );
}

const editors: Readonly<Record<FoundType, ComponentType<PropertyEditorProps>>> = {
  text: TextEditor,
  number: NumberEditor,
  checkbox: CheckboxEditor,
  date: DateEditor,
  datetime: DateEditor,
  select: SelectEditor,
  list: ListEditor,
  tags: ListEditor,
  multiselect: ListEditor,
  link: ListEditor,
  links: ListEditor,
  object: ObjectValueView,
  objects: ObjectValueView,
};

function editorFor({ spec, effective, value }: PropertyEditorProps): ComponentType<PropertyEditorProps> {
  if (spec?.readonly) return ReadOnlyValue;
  const editor = editors[effective.type];
  // Chips are written back as texts: adding or removing one would flatten the records and lists beside it.
  const isNested = (value.t === 'list' ? value.v : [value]).some(({ t }) => t === 'object' || t === 'list');
  return editor === ListEditor && isNested ? ObjectValueView : editor;
}

/** The field that fits a property's type. */
export function PropertyValueEditor(props: PropertyEditorProps) {
  const { value, effective } = props;
  const shown = { ...props, effective: { ...effective, type: typeWithLinks(value, effective) } };
  const Editor = editorFor(shown);
  return <Editor {...shown} />;
}
