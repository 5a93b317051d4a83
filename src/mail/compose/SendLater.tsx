import { hourMs } from '../../shared/dates/clockTexts';
import { Icon } from '../../shared/icons/Icon';
import { openMenu } from '../../shared/menu/menuState';
import { closePopover, openPopover } from '../../shared/popover/popoverState';
import { hourAfterDays } from '../mailDates';
import { FutureTimeForm, pickTimeLabel } from '../operations/FutureTimeForm';

type OnPick = (time: number) => void;

/** A full local hour, so many calendar days from today. */
function sendLaterAt(days: number, hour: number): number {
  return hourAfterDays(Date.now(), days, hour);
}

function SendLaterPicker({ onPick }: { readonly onPick: OnPick }) {
  const pick = (time: number) => {
    closePopover();
    onPick(time);
  };
  const initial = Math.ceil(Date.now() / hourMs + 1) * hourMs;
  return <FutureTimeForm class="orvu-mail-picker" initial={initial} action="Send later" onPick={pick} />;
}

/** Opens the menu of times to send at. */
function SendLaterMenu(anchor: HTMLElement, onPick: OnPick): void {
  const daysToMonday = (8 - new Date().getDay()) % 7 || 7;
  const pickAny = () => openPopover(anchor, () => <SendLaterPicker onPick={onPick} />, { label: pickTimeLabel });
  openMenu(
    anchor,
    [
      { label: 'Tomorrow morning', icon: 'clock', run: () => onPick(sendLaterAt(1, 8)) },
      { label: 'Tomorrow afternoon', icon: 'clock', run: () => onPick(sendLaterAt(1, 13)) },
      { label: 'Monday morning', icon: 'calendar-clock', run: () => onPick(sendLaterAt(daysToMonday, 8)) },
      'sep',
      { label: pickTimeLabel, icon: 'calendar-clock', run: pickAny },
    ],
    { align: 'end' },
  );
}

interface SendButtonsProps {
  readonly disabled: boolean;
  readonly onSend: (time?: number) => void;
}

/** "Send", and beside it the way to send later. */
export function SendButtons({ disabled, onSend }: SendButtonsProps) {
  return (
    <div class="orvu-mail-split">
      <button type="button" class="orvu-btn mod-primary" title="Send (⌘↵)" disabled={disabled} onClick={() => onSend()}>
        <Icon name="send" />
        <span>Send</span>
      </button>
      <button
        type="button"
        class="orvu-btn mod-primary mod-icon"
        title="Send later…"
        aria-label="Send later…"
        disabled={disabled}
        onClick={(event) => SendLaterMenu(event.currentTarget, onSend)}
      >
        <Icon name="chevron-down" />
      </button>
    </div>
  );
}

/** A key handler that sends on Mod-Enter, unless something inside has used the key. */
export function sendOnModEnter(send: () => void): (event: KeyboardEvent) => void {
  return (event) => {
    if (event.key !== 'Enter' || !(event.metaKey || event.ctrlKey) || event.defaultPrevented) return;
    event.preventDefault();
    send();
  };
}
