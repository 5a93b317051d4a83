import type { RefObject } from 'preact';
import { useState } from 'preact/hooks';
import { enabledItemIndexes, isMenuItem } from './menuEntries';
import { closeMenu, type MenuEntry, menuByKeys, refreshMenu } from './menuState';
import type { ItemEdges } from './placeMenu';

interface OpenSubmenu {
  /** Position of the item that it belongs to. */
  readonly index: number;
  readonly item: ItemEdges;
  readonly entries: readonly MenuEntry[];
}

/** What pointing, pressing and typing do in one level of a menu: the item under the cursor, and the open submenu. */
export function useMenuLevel(
  level: RefObject<HTMLElement | null>,
  entries: readonly MenuEntry[],
  depth: number,
  onCloseSelf: () => void,
) {
  const [chosen, setCursor] = useState(-1);
  const [opened, setOpened] = useState<Omit<OpenSubmenu, 'entries'> | null>(null);

  const enabled = enabledItemIndexes(entries);
  const cursor = isMenuItem(entries[chosen]) ? chosen : (enabled[0] ?? -1);
  // Entries are built anew while the menu is open, and a submenu follows those of its item.
  const submenuEntries = opened && submenuOf(entries[opened.index]);
  const submenu: OpenSubmenu | null = submenuEntries ? { ...opened, entries: submenuEntries } : null;

  const itemAt = (index: number) => level.current?.querySelector(`[data-index="${index}"]`);

  const openSubmenu = (index: number) => {
    const item = submenuOf(entries[index]) && itemAt(index);
    if (!item || !level.current) return;
    const { left, right, top, bottom } = item.getBoundingClientRect();
    const menuLeft = level.current.getBoundingClientRect().left;
    setOpened({ index, item: { left, right, top, bottom, menuLeft } });
  };

  const activate = (index: number) => {
    const item = entries[index];
    if (!isMenuItem(item) || item.disabled) return;
    if (item.items) {
      openSubmenu(index);
    } else if (item.keepOpen) {
      item.run?.();
      refreshMenu();
    } else {
      closeMenu();
      item.run?.();
    }
  };

  const pointAt = (index: number) => {
    setCursor(index);
    if (opened?.index === index) return;
    setOpened(null);
    openSubmenu(index);
  };

  const press = (index: number, event: MouseEvent) => {
    setCursor(index);
    setOpened(null);
    // A finger on the item of an open submenu folds it again: on a phone nothing else leads back.
    const isTap = event instanceof PointerEvent && event.pointerType === 'touch';
    if (!isTap || opened?.index !== index) activate(index);
  };

  const moveTo = (index: number | undefined) => {
    if (index === undefined) return;
    setCursor(index);
    itemAt(index)?.scrollIntoView({ block: 'nearest' });
  };

  const keys: Readonly<Record<string, (() => void) | null>> = {
    ArrowDown: () => moveTo(enabled.find((index) => index > cursor) ?? enabled[0]),
    ArrowUp: () => moveTo(enabled.findLast((index) => index < cursor) ?? enabled.at(-1)),
    Home: () => moveTo(enabled[0]),
    End: () => moveTo(enabled.at(-1)),
    ArrowRight: () => openSubmenu(cursor),
    ArrowLeft: depth > 0 ? onCloseSelf : null,
    Escape: onCloseSelf,
    Enter: () => activate(cursor),
    ' ': () => activate(cursor),
  };

  const onKeyDown = (event: KeyboardEvent) => {
    const act = keys[event.key];
    if (!act || enabled.length === 0) return;
    event.preventDefault();
    event.stopPropagation();
    menuByKeys.value = true;
    // The Enter that opened the menu may still be held down.
    if (!event.repeat || event.key.startsWith('Arrow')) act();
  };

  return { cursor, setCursor, submenu, closeSubmenu: () => setOpened(null), pointAt, press, onKeyDown };
}

function submenuOf(entry: MenuEntry | undefined): readonly MenuEntry[] | undefined {
  return isMenuItem(entry) && !entry.disabled ? entry.items : undefined;
}
