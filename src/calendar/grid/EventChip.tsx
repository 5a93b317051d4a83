import { classNames } from '../../shared/classNames';
import type { IsoDate } from '../../shared/dates/days';
import { Icon } from '../../shared/icons/Icon';
import { openMenu } from '../../shared/menu/menuState';
import { justDragged } from '../../shared/pointerDrag';
import { tasksByPath } from '../../state/tasks/taskMap';
import { StatusButton } from '../../tasks/marks/StatusButton';
import { type CalendarItem, itemLabel, itemWhenText, lastDayOf } from '../calendarItem';
import { openItem } from '../openItem';
import { calendarItemMenu } from './calendarItemMenu';

interface EventChipProps {
  readonly item: CalendarItem;
  readonly today: IsoDate;
  readonly editable: boolean;
  /** Shown before the title. */
  readonly time?: string | undefined;
  readonly style?: Readonly<Record<string, string | number>>;
  readonly class?: string | false;
  /** Given for a chip that can be dragged. */
  readonly onPress?: ((press: PointerEvent) => void) | undefined;
  readonly resizable?: boolean;
  readonly onResize?: (press: PointerEvent) => void;
}

function urgency(item: CalendarItem, isDone: boolean, today: IsoDate): string {
  if (isDone) return 'done';
  return lastDayOf(item) < today ? 'overdue' : item.startDay <= today ? 'today' : 'later';
}

function tooltip(item: CalendarItem): string {
  if (item.systemId !== undefined) return itemLabel(item);
  const place = item.key ?? (item.kind === 'mention' && 'in the text');
  return place ? `${item.path} · ${place}` : item.path;
}

function showMenu(item: CalendarItem, event: MouseEvent): void {
  const entries = calendarItemMenu(item);
  if (entries.length === 0) return;
  event.preventDefault();
  openMenu({ x: event.clientX, y: event.clientY }, entries);
}

function Mark({ icon, title }: { readonly icon: string; readonly title: string }) {
  return (
    <span class="orvu-cal-mark" title={title}>
      <Icon name={icon} size={11} />
    </span>
  );
}

/** One item, wherever it stands: in a list, as a bar over days (`mod-bar`) or as a block over hours (`mod-block`). */
export function EventChip({
  item,
  today,
  editable,
  time,
  style,
  onPress,
  resizable,
  onResize,
  ...props
}: EventChipProps) {
  const { kind, color } = item;
  const task = kind === 'task' ? tasksByPath.value.get(item.path) : undefined;
  const isDone = task?.done === true;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only gathers the presses on its buttons
    <div
      class={classNames('orvu-cal-item', props.class, isDone && 'is-done')}
      style={color ? { ...style, '--cal-color': color } : style}
      data-kind={kind}
      data-when={kind === 'task' ? urgency(item, isDone, today) : undefined}
      data-color={color ? '' : undefined}
      data-orvu-task={task?.path}
      data-movable={onPress ? '' : undefined}
      title={tooltip(item)}
      onPointerDown={onPress && ((press) => press.button === 0 && onPress(press))}
      onContextMenu={(event) => showMenu(item, event)}
    >
      {task && <StatusButton task={task} isSmall />}
      {kind === 'daily' && <Icon name="notebook-pen" size={12} />}
      {time && <time aria-hidden="true">{time}</time>}
      <button
        type="button"
        class="orvu-cal-label"
        dir="auto"
        aria-label={`${itemLabel(item)}, ${itemWhenText(item)}`}
        onClick={(click) => justDragged() || openItem(item, click)}
      >
        {itemLabel(item)}
      </button>
      {kind === 'event' && item.linked && <Mark icon="calendar-sync" title="Synced with the system calendar" />}
      {item.readonly && <Mark icon="lock" title="Read-only" />}
      {editable && resizable && onResize && (
        <span
          class="orvu-cal-resize"
          onPointerDown={(press) => {
            press.stopPropagation();
            if (press.button === 0) onResize(press);
          }}
        />
      )}
    </div>
  );
}
