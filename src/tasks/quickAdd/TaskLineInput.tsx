import { useLayoutEffect, useRef } from 'preact/hooks';
import { isImeKey } from '../../shared/isImeKey';

interface TaskLineInputProps {
  readonly class: string;
  readonly label: string;
  readonly placeholder: string;
  readonly text: string;
  readonly onText: (text: string) => void;
  /** Is given a text that isn't blank. True when a task was made of it: the field is emptied for the next one. */
  readonly onAdd: (text: string) => boolean;
  readonly onClose: () => void;
}

/** The field in which one new task after another is typed. It takes the focus, and closes when it is left blank. */
export function TaskLineInput({ label, text, onText, onAdd, onClose, ...attributes }: TaskLineInputProps) {
  const input = useRef<HTMLInputElement>(null);
  const isShown = useRef(true);
  useLayoutEffect(() => {
    input.current?.focus();
    return () => {
      isShown.current = false;
    };
  }, []);
  const onKeyDown = (event: KeyboardEvent) => {
    if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    event.stopPropagation();
    const typed = input.current?.value.trim() ?? '';
    if (event.key === 'Escape' || typed === '') {
      onText('');
      onClose();
    } else if (onAdd(typed)) onText('');
  };
  return (
    <input
      {...attributes}
      ref={input}
      aria-label={label}
      dir="auto"
      enterKeyHint="enter"
      autoComplete="off"
      value={text}
      onInput={(event) => onText(event.currentTarget.value)}
      onKeyDown={onKeyDown}
      onBlur={(event) => {
        if (isShown.current && event.currentTarget.value.trim() === '') onClose();
      }}
    />
  );
}
