import { useSignal } from '@preact/signals';
import { useId, useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { MailAddress } from '../../bridge/records/mail';
import { classNames } from '../../shared/classNames';
import { keepFocus } from '../../shared/focus';
import { isImeKey } from '../../shared/keyboard';
import { isMailAddress } from '../../shared/text/mailAddress';
import { commitDraftFields } from '../drafts/draftSaving';
import { ambiguousAddresses } from '../people';
import { useMailRead } from '../useMailStore';
import { RemovableChip } from './RemovableChip';
import { newAddresses, parseMailAddress, parseMailAddressList, recipientSeparator } from './recipientText';

interface RecipientFieldProps {
  readonly label: string;
  readonly value: readonly MailAddress[];
  readonly onChange: (value: readonly MailAddress[]) => void;
  /** Told of the text that is in no chip yet. */
  readonly onTyped: (text: string) => void;
  readonly autoFocus?: boolean;
}

interface SuggestionsProps {
  readonly contacts: readonly MailAddress[];
  readonly highlight: number;
  readonly onPick: (contact: MailAddress) => void;
}

const suggestionLimit = 8;

/** What is highlighted as somebody types: nothing once the text is an address, which Enter then takes as it stands. */
const firstHighlight = (text: string) => (isMailAddress(parseMailAddress(text)?.addr ?? '') ? -1 : 0);

function Suggestions({ contacts, highlight, onPick }: SuggestionsProps) {
  return (
    <div class="orvu-mail-rcpt-list" role="listbox" onMouseDown={keepFocus}>
      {contacts.map((contact, index) => (
        <button
          key={contact.addr}
          type="button"
          role="option"
          tabIndex={-1}
          class={classNames('orvu-mail-rcpt-option', index === highlight && 'is-active')}
          aria-selected={index === highlight}
          onClick={() => onPick(contact)}
        >
          <bdi>{contact.name || contact.addr}</bdi>
          {contact.name && <span class="orvu-mail-hint">{contact.addr}</span>}
        </button>
      ))}
    </div>
  );
}

interface RecipientChipProps {
  readonly address: MailAddress;
  readonly isAmbiguous: boolean;
  readonly onRemove: () => void;
}

/** Shows the address behind a name when it is tapped, and at once where others have that name. */
function RecipientChip({ address: { name, addr }, isAmbiguous, onRemove }: RecipientChipProps) {
  const [isOpen, setOpen] = useState(false);
  const isValid = isMailAddress(addr);
  const showsAddress = Boolean(name) && (isOpen || isAmbiguous);
  return (
    <RemovableChip
      name={name || addr}
      title={isValid ? addr : 'Not an email address'}
      mods={classNames(!isValid && 'mod-invalid', showsAddress && 'mod-whole')}
      onRemove={onRemove}
    >
      <button type="button" class="orvu-mail-chip-person" onMouseDown={keepFocus} onClick={() => setOpen(!isOpen)}>
        <bdi class="orvu-chip-label">{name || addr}</bdi>
        {showsAddress && <bdi class="orvu-mail-hint">{addr}</bdi>}
      </button>
    </RemovableChip>
  );
}

const nobody: ReadonlySet<string> = new Set();

/** Addresses as chips, and a field that makes more of what is typed, pasted or picked. */
export function RecipientField({ label, value, onChange, onTyped, autoFocus = false }: RecipientFieldProps) {
  const id = useId();
  const input = useRef<HTMLInputElement>(null);
  const text = useSignal('');
  const [highlight, setHighlight] = useState(0);
  const [isOpen, setOpen] = useState(false);
  const typed = text.value.trim();
  useLayoutEffect(() => onTyped(typed), [typed, onTyped]);
  const contacts = useMailRead([], (store) => (typed ? store.contacts(typed, suggestionLimit) : []), [typed]);
  const ambiguous = useMailRead(nobody, (store) => ambiguousAddresses(store, value), [value]);
  const suggestions = isOpen ? newAddresses(value, contacts) : [];

  const add = (addresses: readonly MailAddress[]) => {
    const taken = newAddresses(value, addresses);
    text.value = '';
    if (input.current) input.current.value = '';
    setHighlight(0);
    if (taken.length > 0) onChange([...value, ...taken]);
  };
  const commit = () => add(parseMailAddressList(text.peek()));
  const latestCommit = useRef(commit);
  latestCommit.current = commit;
  useLayoutEffect(() => commitDraftFields.on(() => latestCommit.current()), []);
  const [focusesOnMount] = useState(autoFocus);
  useLayoutEffect(() => {
    if (focusesOnMount) input.current?.focus();
  }, [focusesOnMount]);

  /** What a key does here; null leaves it to the browser and the form. */
  const keyAction = ({ key, metaKey, ctrlKey }: KeyboardEvent): (() => void) | null => {
    const count = suggestions.length;
    if (key === 'ArrowDown' && count > 0) return () => setHighlight((highlight + 1) % count);
    if (key === 'ArrowUp' && count > 0) return () => setHighlight((Math.max(highlight, 0) + count - 1) % count);
    if ((key === 'Enter' || key === 'Tab') && !metaKey && !ctrlKey) {
      const picked = suggestions[highlight];
      if (picked) return () => add([picked]);
      return text.peek().trim() === '' ? null : commit;
    }
    if (key === ',' || key === ';') return commit;
    if (key === 'Backspace' && text.peek() === '' && value.length > 0) return () => onChange(value.slice(0, -1));
    return key === 'Escape' && count > 0 ? () => setOpen(false) : null;
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const action = isImeKey(event) ? null : keyAction(event);
    if (!action) return;
    event.preventDefault();
    if (event.key === 'Escape') event.stopPropagation();
    action();
  };
  const onInput = (next: string) => {
    text.value = next;
    setHighlight(firstHighlight(next));
    setOpen(true);
    // On-screen keyboards don't name the key that was pressed.
    if (recipientSeparator.test(next)) commit();
  };
  const onPaste = (event: ClipboardEvent) => {
    const pasted = event.clipboardData?.getData('text/plain') ?? '';
    if (!recipientSeparator.test(pasted)) return;
    event.preventDefault();
    add(parseMailAddressList(text.peek() + pasted));
  };

  return (
    <div class="orvu-mail-rcpt">
      <label class="orvu-mail-compose-label" for={id} onMouseDown={keepFocus}>
        {label}
      </label>
      <div class="orvu-mail-rcpt-box">
        {value.map((address) => (
          <RecipientChip
            key={address.addr}
            address={address}
            isAmbiguous={ambiguous.has(address.addr)}
            onRemove={() => onChange(value.filter((other) => other !== address))}
          />
        ))}
        <input
          ref={input}
          id={id}
          class="orvu-mail-compose-input"
          role="combobox"
          aria-label={label}
          aria-autocomplete="list"
          aria-expanded={suggestions.length > 0}
          inputMode="email"
          autocomplete="off"
          autocapitalize="off"
          spellcheck={false}
          onInput={(event) => onInput(event.currentTarget.value)}
          onKeyDown={onKeyDown}
          onPaste={onPaste}
          onBlur={() => {
            setOpen(false);
            commit();
          }}
        />
      </div>
      {suggestions.length > 0 && (
        <Suggestions contacts={suggestions} highlight={highlight} onPick={(contact) => add([contact])} />
      )}
    </div>
  );
}
