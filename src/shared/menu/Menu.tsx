import type { RefObject } from 'preact';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { isPhone } from '../isPhone';
import { MenuItemButton } from './MenuItemButton';
import { enabledItemIndexes, isMenuItem, phoneMenuEntries } from './menuEntries';
import { closeMenu, type MenuEntry, refreshMenu } from './menuState';
import { besideItem, type ItemEdges, type MenuPosition, placeMenu } from './placeMenu';

interface MenuProps extends MenuPosition {
  readonly entries: readonly MenuEntry[];
  /** 0 for the menu itself, one more for each submenu. */
  readonly depth: number;
  readonly onCloseSelf: () => void;
}

interface OpenSubmenu {
  /** Position of the item that it belongs to. */
  readonly index: number;
  readonly edges: ItemEdges;
}

/** One level of a menu. Its open submenu is drawn beside it, not inside, so that keys pressed there stay there. */
export function Menu({ entries: allEntries, depth, onCloseSelf, ...position }: MenuProps) {
  const level = useRef<HTMLDivElement>(null);
  const entries = useMemo(() => (isPhone() ? phoneMenuEntries(allEntries) : allEntries), [allEntries]);
  const place = useMenuPlace(level, entries, position);
  const [chosen, setCursor] = useState(-1);
  const [submenu, setSubmenu] = useState<OpenSubmenu | null>(null);

  const enabled = enabledItemIndexes(entries);
  const cursor = isMenuItem(entries[chosen]) ? chosen : (enabled[0] ?? -1);
  const submenuEntries = submenu && submenuOf(entries[submenu.index]);

  const isInnermost = !submenuEntries;
  useLayoutEffect(() => {
    if (place.measured && isInnermost) level.current?.focus({ preventScroll: true });
  }, [place.measured, isInnermost]);

  const itemAt = (index: number) => level.current?.querySelector(`[data-index="${index}"]`);

  const openSubmenu = (index: number) => {
    const item = submenuOf(entries[index]) && itemAt(index);
    if (!item || !level.current) return;
    const { left, right, top, bottom } = item.getBoundingClientRect();
    const menuLeft = level.current.getBoundingClientRect().left;
    setSubmenu({ index, edges: { left, right, top, bottom, menuLeft } });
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
    if (submenu?.index === index) return;
    setSubmenu(null);
    openSubmenu(index);
  };

  const press = (index: number, event: MouseEvent) => {
    setCursor(index);
    setSubmenu(null);
    // A finger on the item of an open submenu folds it again: on a phone nothing else leads back.
    const isTap = event instanceof PointerEvent && event.pointerType === 'touch';
    if (!isTap || submenu?.index !== index) activate(index);
  };

  const moveTo = (index: number | undefined) => {
    if (index === undefined) return;
    setCursor(index);
    itemAt(index)?.scrollIntoView({ block: 'nearest' });
  };

  const keys: Readonly<Record<string, (() => void) | undefined>> = {
    ArrowDown: () => moveTo(enabled.find((index) => index > cursor) ?? enabled[0]),
    ArrowUp: () => moveTo(enabled.findLast((index) => index < cursor) ?? enabled.at(-1)),
    Home: () => moveTo(enabled[0]),
    End: () => moveTo(enabled.at(-1)),
    ArrowRight: () => openSubmenu(cursor),
    ArrowLeft: depth > 0 ? onCloseSelf : undefined,
    Escape: onCloseSelf,
    Enter: () => activate(cursor),
    ' ': () => activate(cursor),
  };

  const onKeyDown = (event: KeyboardEvent) => {
    const act = keys[event.key];
    if (!act || enabled.length === 0) return;
    event.preventDefault();
    event.stopPropagation();
    // The Enter that opened the menu may still be held down.
    if (!event.repeat || event.key.startsWith('Arrow')) act();
  };

  const itemId = (index: number) => `orvu-menu-${depth}-${index}`;
  return (
    <>
      <div
        ref={level}
        class="orvu-menu"
        role="menu"
        tabIndex={-1}
        aria-activedescendant={cursor >= 0 ? itemId(cursor) : undefined}
        data-measured={place.measured}
        style={{ left: `${place.left}px`, top: `${place.top}px` }}
        onKeyDown={onKeyDown}
      >
        {entries.map((entry, index) => {
          const id = itemId(index);
          if (entry === 'sep') return <hr key={id} class="orvu-menu-sep" />;
          if (!isMenuItem(entry)) return <MenuCaption key={id} text={entry.heading} />;
          return (
            <MenuItemButton
              key={id}
              item={entry}
              index={index}
              id={id}
              isCursor={index === cursor}
              isExpanded={index === submenu?.index}
              onPress={press}
              onPoint={pointAt}
              onFocus={setCursor}
            />
          );
        })}
      </div>
      {submenu && submenuEntries && (
        <Menu
          key={submenu.index}
          {...besideItem(submenu.edges)}
          entries={submenuEntries}
          depth={depth + 1}
          onCloseSelf={() => setSubmenu(null)}
        />
      )}
    </>
  );
}

function MenuCaption({ text }: { readonly text: string }) {
  return (
    <p class="orvu-menu-label" dir="auto">
      {text}
    </p>
  );
}

function submenuOf(entry: MenuEntry | undefined): readonly MenuEntry[] | undefined {
  return isMenuItem(entry) && !entry.disabled ? entry.items : undefined;
}

/** Measures the level as laid out, and again whenever its entries or its anchor change. It is hidden until then. */
function useMenuPlace(level: RefObject<HTMLElement | null>, entries: readonly MenuEntry[], position: MenuPosition) {
  const { x, y, flipOver, alignEnd } = position;
  const [place, setPlace] = useState({ left: x, top: y, measured: false });
  // biome-ignore lint/correctness/useExhaustiveDependencies: other entries need other room
  useLayoutEffect(() => {
    if (!level.current) return;
    const { offsetWidth, offsetHeight } = level.current;
    const next = placeMenu(offsetWidth, offsetHeight, { x, y, flipOver, alignEnd });
    setPlace((old) => (old.measured && old.left === next.left && old.top === next.top ? old : next));
  }, [level, entries, x, y, flipOver, alignEnd]);
  return place;
}
