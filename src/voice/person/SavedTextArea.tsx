import { useLayoutEffect, useRef } from 'preact/hooks';
import { useFinishedFields } from '../../shared/controls/finishOpenField';

interface SavedTextAreaProps {
  readonly value: string;
  readonly label: string;
  readonly placeholder?: string;
  readonly maxLength: number;
  readonly onLeave: (text: string) => void;
}

/** Hands over its text when it is left, or goes away while it is typed in. Text that wasn't stored stays in it. */
export function SavedTextArea({ value, label, placeholder, maxLength, onLeave }: SavedTextAreaProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  useLayoutEffect(() => {
    if (field.current && field.current !== document.activeElement) field.current.value = value;
  }, [value]);
  useFinishedFields(field);

  return (
    <textarea
      ref={field}
      class="orvu-input orvu-textarea"
      rows={2}
      aria-label={label}
      placeholder={placeholder}
      maxLength={maxLength}
      onBlur={(event) => onLeave(event.currentTarget.value)}
    />
  );
}
