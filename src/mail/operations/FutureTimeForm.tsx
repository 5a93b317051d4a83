/*
 * Turns typed date and time text into a millisecond time and hands it to `onPick` on submit, as
 * long as it is still ahead. The text is the only state; the time is parsed from it on each
 * render, so the button and the submit handler judge the same value.
 */
import { useEffect, useRef, useState } from 'preact/hooks';
import { dateTimeInputText, parseDateTimeInput } from '../../shared/dates/dateTimeInput';

export const pickTimeLabel = 'Pick date and time…';

interface FutureTimeFormProps {
  readonly class: string;
  readonly initial: number;
  /** The text of the button. */
  readonly action: string;
  readonly onPick: (time: number) => void;
}

/** A field for a date and time, and a button that takes it while it lies ahead. */
export function FutureTimeForm({ class: className, initial, action, onPick }: FutureTimeFormProps) {
  const [text, setText] = useState(() => dateTimeInputText(initial));
  const input = useRef<HTMLInputElement>(null);
  useEffect(() => input.current?.focus(), []);
  // Text that does not parse counts as 0, which is behind the present, so it disables the button
  // like a past time.
  const time = parseDateTimeInput(text) ?? 0;
  const submit = (event: Event) => {
    event.preventDefault();
    // The clock runs on after a render, so a time that was ahead when the button was drawn may
    // have passed by now.
    if (time > Date.now()) onPick(time);
  };
  return (
    <form class={className} onSubmit={submit}>
      <input
        ref={input}
        type="datetime-local"
        class="orvu-input"
        aria-label={pickTimeLabel}
        min={dateTimeInputText(Date.now())}
        value={text}
        onInput={({ currentTarget }) => setText(currentTarget.value)}
      />
      <button type="submit" class="orvu-btn mod-primary" disabled={time <= Date.now()}>
        {action}
      </button>
    </form>
  );
}
