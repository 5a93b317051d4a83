import type { ComponentType, TargetedEvent, TargetedKeyboardEvent } from 'preact';
import { useState } from 'preact/hooks';
import { valueText, valueTexts } from '../../bridge/frontmatterValues';
import type { PropertyValue } from '../../bridge/records/vault';
import { numbersOfEveryKeyboard } from '../../shared/controls/numbersOfEveryKeyboard';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { useRefusedText } from '../../shared/controls/useRefusedText';
import { shortDateText } from '../../shared/dates/dayLabels';
import { formatDateLike } from '../../shared/dates/formatDateLike';
import { Icon } from '../../shared/icons/Icon';
import { isImeKey } from '../../shared/keyboard';
import { openAppLink } from '../../state/appLinks';
import { currentNoteMeta } from '../../state/vault/currentNoteMeta';
import type { FoundType } from '../../state/vault/propertyTypes';
import { ItemChip, ListEditor } from './ListEditor';
import { OpeningChip } from './OpeningChip';
import type { PropertyEditorProps, PropertyField } from './propertyField';
import { ObjectValueView, ReadOnlyValue } from './readOnlyValues';
import { typeWithLinks } from './typeWithLinks';
import { useTypedOver } from './useTypedOver';

function InvalidValue({ text }: { readonly text: string }) {
  return (
    <span class="orvu-chip is-invalid mod-plain">
      <span class="orvu-chip-label">{text}</span>
    </span>
  );
}

/**
 * What to spread on a field whose value, as `read` finds it, is stored when it is left. A text that is refused, or for which
 * `read` answers undefined, stays, marked, and is tried again when the field is left once more. When the field goes, the
 * text can still be copied.
 */
function useWrittenField(
  { path, propKey, onWrite }: PropertyEditorProps,
  value: string,
  read: (field: HTMLInputElement) => PropertyValue | undefined,
) {
  const [isRefused, setRefused] = useState(false);
  const ref = useFieldValue(value, isRefused);
  const refused = useRefusedText();
  const typed = useTypedOver(path, propKey);
  const settle = () => {
    typed.end();
    refused.current = '';
    setRefused(false);
  };
  const discard = () => {
    settle();
    ref.current?.blur();
  };
  const commit = (input: HTMLInputElement, isEntered = false) => {
    if (!typed.isTyped()) return settle();
    const next = read(input);
    if (next !== undefined && typed.mayWrite(next, isEntered, discard) && onWrite(next)) return settle();
    refused.current = input.value.trim();
    setRefused(true);
  };
  return {
    ref,
    'aria-invalid': isRefused || undefined,
    onInput: ({ currentTarget }: TargetedEvent<HTMLInputElement>) =>
      currentTarget.value === value ? typed.end() : typed.begin(),
    onChange: ({ currentTarget }: TargetedEvent<HTMLInputElement>) => commit(currentTarget),
    onBlur: ({ currentTarget }: TargetedEvent<HTMLInputElement>) => isRefused && commit(currentTarget),
    onKeyDown(event: TargetedKeyboardEvent<HTMLInputElement>): void {
      if (!isRefused || isImeKey(event)) return;
      if (event.key === 'Enter') commit(event.currentTarget, true);
      if (event.key !== 'Escape') return;
      event.stopPropagation();
      discard();
    },
  };
}

function MailChip({ address }: { readonly address: string }) {
  return (
    <OpeningChip title={address} onOpen={() => openAppLink(address, '')}>
      <Icon name="mail-open" />
      Open email
    </OpeningChip>
  );
}

const isMail = (text: string) => text.startsWith('orvu://mail/');

function TextEditor(props: PropertyEditorProps) {
  const { propKey, value } = props;
  // A field drops line breaks, and would join the words around them.
  const text = valueText(value).replace(/[\r\n]+/g, ' ');
  const field = useWrittenField(props, text, (input) => input.value.trim() || null);
  return (
    <>
      {isMail(text) && <MailChip address={text} />}
      <input
        {...field}
        type="text"
        class="orvu-input mod-sm"
        dir="auto"
        aria-label={propKey}
        placeholder="Empty"
        enterkeyhint="done"
      />
    </>
  );
}

function NumberEditor(props: PropertyEditorProps) {
  const { propKey, value, spec } = props;
  // What is no number reads as an empty field, and must not remove the property.
  const field = useWrittenField(props, valueText(value).trim(), (input) =>
    input.validity.badInput ? undefined : input.value === '' ? null : input.valueAsNumber,
  );
  return (
    <input
      {...field}
      type="number"
      class="orvu-input mod-sm orvu-tnum"
      aria-label={propKey}
      placeholder="Empty"
      min={spec?.min}
      max={spec?.max}
      step="any"
      onBeforeInput={numbersOfEveryKeyboard}
    />
  );
}

/** An event that no longer lasts all day can be given its hours. */
function lacksHours(path: string, key: string): boolean {
  const allDay = key === 'start' || key === 'end' ? currentNoteMeta(path)?.frontmatter.all_day : undefined;
  return allDay?.t === 'bool' && !allDay.v;
}

function DateEditor(props: PropertyEditorProps) {
  const { path, propKey, value, effective } = props;
  // A field of the other kind would be empty, as if there were no date.
  const hasTime = effective.type === 'datetime' || value.t === 'datetime' || lacksHours(path, propKey);
  const text = valueText(value);
  const dateTime = value.t === 'date' ? `${text}T00:00` : text.replace(' ', 'T').slice(0, 16);
  const field = useWrittenField(props, hasTime ? dateTime : text, (input) =>
    // Half a date reads as none. Each digit of a typed year makes a date: 0002, 0020, 0202.
    input.validity.badInput || (input.value.startsWith('0') && input === document.activeElement)
      ? undefined
      : formatDateLike(text, input.value.trim()) || null,
  );
  return <input {...field} type={hasTime ? 'datetime-local' : 'date'} class="orvu-input mod-sm" aria-label={propKey} />;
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

function editorFor({ spec, effective, value, options }: PropertyField): ComponentType<PropertyEditorProps> {
  if (spec?.readonly) return ReadOnlyValue;
  // Where there is nothing to choose from, any text is right.
  if (effective.type === 'select' && options.length === 0) return TextEditor;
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

function ReadItems({ path, value, effective: { type } }: PropertyField) {
  // biome-ignore lint/suspicious/noArrayIndexKey: a list may hold an item twice
  return valueTexts(value).map((item, index) => <ItemChip key={`${index} ${item}`} {...{ item, type, path }} />);
}

function ReadCheckbox({ propKey, value }: PropertyField) {
  if (value.t !== 'bool') return <InvalidValue text={valueText(value)} />;
  return <input type="checkbox" class="orvu-checkbox" aria-label={propKey} checked={value.v} disabled />;
}

const ReadDate = ({ value }: PropertyField) => <span class="orvu-prop-text">{shortDateText(valueText(value))}</span>;

function ReadText({ value }: PropertyField) {
  const text = valueText(value);
  if (isMail(text)) return <MailChip address={text} />;
  return (
    <span class="orvu-prop-text" dir="auto">
      {text}
    </span>
  );
}

/** What stands in the place of a field while a note is only read. */
const readings = new Map<ComponentType<PropertyEditorProps>, ComponentType<PropertyField>>([
  [ListEditor, ReadItems],
  [CheckboxEditor, ReadCheckbox],
  [DateEditor, ReadDate],
  [ObjectValueView, ObjectValueView],
  [ReadOnlyValue, ReadOnlyValue],
]);

/** A property's value for whoever reads: nothing in it can be changed. */
export function PropertyValueText(field: PropertyField) {
  const { value, effective } = field;
  const shown = { ...field, effective: { ...effective, type: typeWithLinks(value, effective) } };
  const Reading = readings.get(editorFor(shown)) ?? ReadText;
  return <Reading {...shown} />;
}
