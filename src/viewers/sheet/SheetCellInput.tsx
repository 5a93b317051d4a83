import { useLayoutEffect, useRef } from 'preact/hooks';
import { runFieldKey } from '../../shared/keyboard';
import { fromFieldText, toFieldText } from './cellTexts';
import type { Direction } from './cursor';

export interface SheetCellInputProps {
  readonly value: string;
  readonly isAllSelected: boolean | undefined;
  /** That of the cell before, when this one is drawn. */
  readonly lastField: Element | null;
  readonly onChange: (text: string) => void;
  readonly onCommit: (direction: Direction) => void;
  readonly onCancel: () => void;
  readonly onLeave: () => void;
}

/** The field in the cell that is being edited. */
export function SheetCellInput({
  value,
  isAllSelected,
  lastField,
  onChange,
  onCommit,
  onCancel,
  onLeave,
}: SheetCellInputProps) {
  const field = useRef<HTMLInputElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: only the start of a field places its caret
  useLayoutEffect(() => {
    const input = field.current;
    if (!input) return;
    // The text may have been begun in the formula bar, or in a cell that others have moved: the caret stays in its place.
    const begun = [lastField, document.activeElement]
      .filter((other) => other instanceof HTMLInputElement)
      .find((other) => other.value === input.value);
    const end = input.value.length;
    const [from, to] = [begun?.selectionStart ?? end, begun?.selectionEnd ?? end];
    input.focus({ preventScroll: true });
    input.setSelectionRange(from, to);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a text that others have changed has to be selected again
  useLayoutEffect(() => {
    if (isAllSelected) field.current?.select();
  }, [isAllSelected, value]);
  return (
    <input
      ref={field}
      type="text"
      class="orvu-sheet-input"
      aria-label="Cell"
      dir="auto"
      spellcheck={false}
      autocapitalize="off"
      autocomplete="off"
      enterkeyhint="next"
      value={toFieldText(value)}
      onInput={({ currentTarget }) => onChange(fromFieldText(currentTarget.value))}
      onMouseDown={({ currentTarget }) => {
        if (!isAllSelected) return;
        // A tap edits a cell. Chromium 156 leaves a selected text selected that a finger taps, so the selection goes
        // before the browser places the caret.
        currentTarget.setSelectionRange(value.length, value.length);
        onChange(value);
      }}
      onBlur={onLeave}
      onKeyDown={(event) =>
        runFieldKey(event, {
          Enter: () => onCommit(event.shiftKey ? 'up' : 'down'),
          Tab: () => onCommit(event.shiftKey ? 'left' : 'right'),
          Escape: onCancel,
        })
      }
    />
  );
}
