import { useEffect, useRef, useState } from 'preact/hooks';
import { dateTimeInputText, parseDateTimeInput } from '../../shared/dates/dateTimeInput';
import { Icon } from '../../shared/icons/Icon';
import { closePopover, openPopover } from '../../shared/popover/popoverState';
import { formatWeekdayTime } from '../mailDates';
import { applyMailOp } from './applyMailOp';
import { morningAfter, snoozePresets } from './snoozePresets';

type OnPick = (until: number) => void;

const customLabel = 'Pick date and time…';

function CustomTime({ openedAt, onPick }: { readonly openedAt: number; readonly onPick: OnPick }) {
  const [text, setText] = useState(() => dateTimeInputText(morningAfter(openedAt, 1)));
  const input = useRef<HTMLInputElement>(null);
  const until = parseDateTimeInput(text) ?? 0;
  useEffect(() => input.current?.focus(), []);
  const onSubmit = (event: Event) => {
    event.preventDefault();
    if (until > Date.now()) onPick(until);
  };
  return (
    <form class="orvu-mail-picker-form" onSubmit={onSubmit}>
      <input
        ref={input}
        type="datetime-local"
        class="orvu-input"
        aria-label={customLabel}
        min={dateTimeInputText(openedAt)}
        value={text}
        onInput={(event) => setText(event.currentTarget.value)}
      />
      <button type="submit" class="orvu-btn mod-primary" disabled={until <= Date.now()}>
        Snooze
      </button>
    </form>
  );
}

/** Four times to come back to a mail, or any other. */
export function SnoozePicker({ onPick }: { readonly onPick: OnPick }) {
  const [openedAt] = useState(Date.now);
  const [isCustom, setCustom] = useState(false);
  const choose = (until: number) => {
    closePopover();
    onPick(until);
  };
  return (
    <div role="menu" aria-label="Snooze">
      {snoozePresets(openedAt).map(({ label, until }) => (
        <button key={label} type="button" role="menuitem" class="orvu-menu-item" onClick={() => choose(until)}>
          <Icon name="clock" />
          <span>{label}</span>
          <time class="orvu-mail-picker-time">{formatWeekdayTime(until)}</time>
        </button>
      ))}
      {isCustom ? (
        <CustomTime openedAt={openedAt} onPick={choose} />
      ) : (
        <button type="button" role="menuitem" class="orvu-menu-item" onClick={() => setCustom(true)}>
          <Icon name="calendar-clock" />
          <span>{customLabel}</span>
        </button>
      )}
    </div>
  );
}

export function openSnoozePicker(anchor: HTMLElement, onPick: OnPick): void {
  openPopover(anchor, () => <SnoozePicker onPick={onPick} />, { id: 'mail-snooze', label: 'Snooze' });
}

/** Asks until when, and snoozes. `onPicked` is not called when the picker is dismissed. */
export function pickAndSnooze(anchor: HTMLElement, keys: readonly string[], onPicked?: () => void): void {
  openSnoozePicker(anchor, (until) => {
    applyMailOp('snooze', keys, { until });
    onPicked?.();
  });
}
