import { useLayoutEffect, useRef } from 'preact/hooks';
import { isImeKey } from '../../shared/keyboard';
import { inputDraft, setInputDraft } from '../../state/inputDrafts';

interface TaskLineInputProps {
  readonly class: string;
  readonly label: string;
  readonly placeholder: string;
  /** What its text is kept by until it is entered: see `inputDraft`. */
  readonly draft: string;
  readonly takesFocus?: boolean;
  /** Is given a text that isn't blank. True when a task was made of it: the field is emptied for the next one. */
  readonly onAdd: (text: string) => boolean;
  readonly onClose: () => void;
}

/** The field in which one new task after another is typed. It closes when it is left blank; by a key, it gives the focus back. */
export function TaskLineInput({ label, draft, takesFocus = true, onAdd, onClose, ...attributes }: TaskLineInputProps) {
  const input = useRef<HTMLInputElement>(null);
  const isPressing = useRef(false);
  const opener = useRef<Element | null>(null);
  useLayoutEffect(() => {
    opener.current = document.activeElement;
    if (takesFocus) input.current?.focus();
  }, [takesFocus]);
  const close = () => {
    setInputDraft(draft, '');
    onClose();
  };
  const closeIfLeft = () => {
    const field = input.current;
    if (field && field !== document.activeElement && field.value.trim() === '' && !isPressing.current) close();
  };
  const latestClose = useRef(closeIfLeft);
  latestClose.current = closeIfLeft;
  // What is pressed takes the focus first. It must not move from under the finger before that is a click.
  useLayoutEffect(() => {
    const ended = new AbortController();
    const options = { capture: true, signal: ended.signal };
    const press = () => {
      isPressing.current = true;
    };
    const release = () => {
      isPressing.current = false;
      setTimeout(() => latestClose.current());
    };
    document.addEventListener('mousedown', press, options);
    document.addEventListener('mouseup', release, options);
    return () => ended.abort();
  }, []);
  const onKeyDown = (event: KeyboardEvent) => {
    if (isImeKey(event) || (event.key !== 'Enter' && event.key !== 'Escape')) return;
    event.preventDefault();
    event.stopPropagation();
    const typed = input.current?.value.trim() ?? '';
    if (event.key === 'Escape' || typed === '') {
      close();
      // Only then may it be drawn again.
      requestAnimationFrame(() => opener.current instanceof HTMLElement && opener.current.focus());
    } else if (onAdd(typed)) setInputDraft(draft, '');
  };
  return (
    <input
      {...attributes}
      ref={input}
      aria-label={label}
      dir="auto"
      enterKeyHint="enter"
      autoComplete="off"
      value={inputDraft(draft)}
      onInput={(event) => setInputDraft(draft, event.currentTarget.value)}
      onKeyDown={onKeyDown}
      onBlur={closeIfLeft}
    />
  );
}
