import { useLayoutEffect, useRef } from 'preact/hooks';
import { onPageLeaving } from '../../shared/onPageLeaving';

interface SavedTextAreaProps {
  readonly value: string;
  readonly label: string;
  readonly placeholder?: string;
  readonly maxLength: number;
  readonly onLeave: (text: string) => void;
}

/** Hands over its text when it is left, or it or the page goes away while it is typed in. Text that wasn't stored stays in it. */
export function SavedTextArea({ value, label, placeholder, maxLength, onLeave }: SavedTextAreaProps) {
  const field = useRef<HTMLTextAreaElement>(null);
  const leave = useRef(onLeave);
  leave.current = onLeave;

  useLayoutEffect(() => {
    if (field.current && field.current !== document.activeElement) field.current.value = value;
  }, [value]);
  useLayoutEffect(() => {
    const area = field.current;
    const save = () => {
      if (area && area === document.activeElement) leave.current(area.value);
    };
    const stopSaving = onPageLeaving(save);
    return () => {
      stopSaving();
      save();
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
