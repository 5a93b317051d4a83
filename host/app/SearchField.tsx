/*
 * Edits the shared `searchText` signal, which holds the query in place of any state of its own.
 * Typing, the clear button and Escape all write to it.
 */
import { useRef } from 'preact/hooks';
import { IconButton } from '../../src/shared/controls/IconButton';
import { Icon } from '../../src/shared/icons/Icon';
import { searchText } from './searchText';

export function SearchField() {
  const input = useRef<HTMLInputElement>(null);

  const clear = () => {
    searchText.value = '';
    // The clear button vanishes with the text, so the focus goes back to the field.
    input.current?.focus();
  };

  const onKeyDown = (event: KeyboardEvent) => {
    // In an empty field Escape is left alone, for whatever else may handle it.
    if (event.key !== 'Escape' || searchText.peek() === '') return;
    event.preventDefault();
    clear();
  };

  return (
    <search class="orvu-field">
      <Icon name="search" />
      <input
        ref={input}
        class="orvu-input"
        type="search"
        placeholder="Search"
        aria-label="Search names and notes"
        enterkeyhint="search"
        autocomplete="off"
        spellcheck={false}
        dir="auto"
        value={searchText.value}
        onInput={({ currentTarget }) => {
          searchText.value = currentTarget.value;
          // Another query means other results, so the list starts again from its top.
          currentTarget.closest('.orvu-scroll')?.scrollTo(0, 0);
        }}
        onKeyDown={onKeyDown}
      />
      {searchText.value && <IconButton icon="x" label="Clear" size={16} onClick={clear} />}
    </search>
  );
}
