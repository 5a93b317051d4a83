/*
 * Offers preset times and a form for any other in a popover, then snoozes the given mails until
 * the chosen one. Presets and form both end in `choose`, which closes the popover and passes the
 * time on; `pickAndSnooze` turns it into a mail operation and then tells its caller.
 */
import { useState } from 'preact/hooks';
import { Icon } from '../../shared/icons/Icon';
import { closePopover, openPopover } from '../../shared/popover/popoverState';
import { formatWeekdayTime } from '../mailDates';
import { applyMailOp } from './applyMailOp';
import { FutureTimeForm, pickTimeLabel } from './FutureTimeForm';
import { morningAfter, snoozePresets } from './snoozePresets';

type OnPick = (until: number) => void;

/** Four times to come back to a mail, or any other. */
export function SnoozePicker({ onPick }: { readonly onPick: OnPick }) {
  // `Date.now` is passed, not called, so it runs for the first render only. Presets and the form's
  // initial value thus share one moment, and the times do not change when the form opens.
  const [openedAt] = useState(Date.now);
  // Goes one way: the form takes the place of the menu item and stays until the popover closes.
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
        <FutureTimeForm
          class="orvu-mail-picker-form"
          initial={morningAfter(openedAt, 1)}
          action="Snooze"
          onPick={choose}
        />
      ) : (
        <button type="button" role="menuitem" class="orvu-menu-item" onClick={() => setCustom(true)}>
          <Icon name="calendar-clock" />
          <span>{pickTimeLabel}</span>
        </button>
      )}
    </div>
  );
}

function openSnoozePicker(anchor: HTMLElement, onPick: OnPick): void {
  openPopover(anchor, () => <SnoozePicker onPick={onPick} />, { id: 'mail-snooze', label: 'Snooze' });
}

/** Asks until when, and snoozes. `onPicked` is not called when the picker is dismissed. */
export function pickAndSnooze(anchor: HTMLElement, keys: readonly string[], onPicked?: () => void): void {
  // Everything that follows a choice sits in this callback, so dismissing the popover leaves the
  // mails as they are.
  openSnoozePicker(anchor, (until) => {
    applyMailOp('snooze', keys, { until });
    onPicked?.();
  });
}
