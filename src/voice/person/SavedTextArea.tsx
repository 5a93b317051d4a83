import { useLayoutEffect, useRef } from 'preact/hooks';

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
  const leave = useRef(onLeave);
  leave.current = onLeave;

  useLayoutEffect(() => {
    if (field.current && field.current !== document.activeElement) field.current.value = value;
  }, [value]);
  useLayoutEffect(() => {
    const area = field.current;
    return () => {
      if (area && area === document.activeElement) leave.current(area.value);
    };
  }, []);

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
