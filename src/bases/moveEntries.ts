import { type MenuEntry, openMenu } from '../shared/menu/menuState';

const directions = {
  rows: [
    { label: 'Move up', icon: 'chevron-up' },
    { label: 'Move down', icon: 'chevron-down' },
  ],
  columns: [
    { label: 'Move left', icon: 'arrow-left' },
    { label: 'Move right', icon: 'arrow-right' },
  ],
} as const;

/** The two entries that move one of `count` items by a place. `move` is given the place as `moveItem` takes it. */
export function moveEntries(
  among: keyof typeof directions,
  index: number,
  count: number,
  move: (from: number, before: number) => void,
): MenuEntry[] {
  const [back, forth] = directions[among];
  return [
    { ...back, disabled: index <= 0, run: () => move(index, index - 1) },
    { ...forth, disabled: index < 0 || index >= count - 1, run: () => move(index, index + 2) },
  ];
}

/** Answers a right click or a long press with a menu. */
export function openContextMenu(event: MouseEvent, entries: readonly MenuEntry[]): void {
  event.preventDefault();
  event.stopPropagation();
  openMenu({ x: event.clientX, y: event.clientY }, entries);
}
