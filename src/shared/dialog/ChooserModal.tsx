/*
 * Shows a search field above a list of choices and hands the picked value to the caller. Typing
 * stores the query, and the render that follows passes it trimmed to `find` and draws the result
 * in the order given. Enter picks the first choice, a click picks its own row. What matches is up
 * to `find` alone.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { Icon } from '../icons/Icon';
import { isImeKey } from '../keyboard';
import { Modal } from './Modal';

export interface ListedChoice {
  /**
   * Also the key of the row, so it has to be unique within one result.
   */
  readonly value: string;
  readonly label: string;
  /** Stands below the label. */
  readonly detail?: string;
  readonly icon: string;
}

interface ChooserModalProps {
  readonly title: string;
  /** What the field is for. */
  readonly searchLabel: string;
  /** The best come first. */
  readonly find: (query: string) => readonly ListedChoice[];
  /**
   * Picking doesn't call `onClose`; a caller that wants the dialog gone afterwards has to see to
   * that itself.
   */
  readonly onPick: (value: string) => void;
  readonly onClose: () => void;
}

/** Lets people find one of many things by letters of its name. */
export function ChooserModal({ title, searchLabel, find, onPick, onClose }: ChooserModalProps) {
  const [query, setQuery] = useState('');
  const field = useRef<HTMLInputElement>(null);
  // At once, while the press that opened the dialog still lets the keyboard appear.
  useLayoutEffect(() => field.current?.focus(), []);
  // This runs on every render, so `find` should be quick and free of side effects. It also gets
  // the empty query, and so decides what is listed before anything is typed.
  const choices = find(query.trim());

  const onKeyDown = (event: KeyboardEvent) => {
    const [best] = choices;
    // An Enter that belongs to an input method confirms the word being composed and must not pick
    // anything. With no choices, Enter is left alone.
    if (event.key !== 'Enter' || isImeKey(event) || !best) return;
    event.preventDefault();
    onPick(best.value);
  };

  return (
    <Modal title={title} size="wide" onClose={onClose}>
      <div class="orvu-file-search">
        <label class="orvu-field">
          <Icon name="search" />
          <input
            ref={field}
            class="orvu-input mod-search"
            type="search"
            placeholder={searchLabel}
            aria-label={searchLabel}
            dir="auto"
            autocomplete="off"
            spellcheck={false}
            enterkeyhint="done"
            value={query}
            onInput={({ currentTarget }) => {
              // A new query brings new results, so the list goes back to the top, where the best
              // one stands.
              setQuery(currentTarget.value);
              currentTarget.closest('.orvu-modal-body')?.scrollTo(0, 0);
            }}
            onKeyDown={onKeyDown}
          />
        </label>
      </div>
      <div class="orvu-list">
        {choices.length === 0 && <p class="orvu-hint">Nothing matches.</p>}
        {choices.map(({ value, label, detail, icon }) => (
          <button key={value} type="button" class="orvu-list-row" onClick={() => onPick(value)}>
            <Icon name={icon} class="orvu-type-icon" />
            <span class="orvu-row-label orvu-choice" dir="auto">
              {label}
              {detail && <span class="orvu-list-sub">{detail}</span>}
            </span>
          </button>
        ))}
      </div>
    </Modal>
  );
}
