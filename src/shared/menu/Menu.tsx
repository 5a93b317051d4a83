/*
 * Draws one level of a menu and, recursively, the submenu open in it. `useMenuLevel` holds the
 * cursor and the open submenu and supplies the handlers, while `useMenuPlace` finds the position.
 * A level is first laid out unmeasured, then placed, and only then focused. The focus stays on the
 * level's own element; items are marked by the cursor.
 */
import type { RefObject } from 'preact';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { isPhone } from '../isPhone';
import { MenuItemButton } from './MenuItemButton';
import { isMenuItem, phoneMenuEntries } from './menuEntries';
import { type MenuEntry, menuByKeys } from './menuState';
import { besideItem, type MenuPosition, placeMenu } from './placeMenu';
import { useMenuLevel } from './useMenuLevel';

interface MenuProps extends MenuPosition {
  readonly entries: readonly MenuEntry[];
  /** 0 for the menu itself, one more for each submenu. */
  readonly depth: number;
  /**
   * For a submenu this is the parent's `closeSubmenu`, so the parent's state decides whether the
   * level exists.
   */
  readonly onCloseSelf: () => void;
}

/** One level of a menu. Its open submenu is drawn beside it, not inside, so that keys pressed there stay there. */
export function Menu({ entries: allEntries, depth, onCloseSelf, ...position }: MenuProps) {
  const level = useRef<HTMLDivElement>(null);
  // Memoized because the list is a dependency of the measuring effect. A list filtered anew on
  // each render would have the level measured each time.
  const entries = useMemo(() => (isPhone() ? phoneMenuEntries(allEntries) : allEntries), [allEntries]);
  const place = useMenuPlace(level, entries, position);
  const { cursor, submenu, ...acts } = useMenuLevel(level, entries, depth, onCloseSelf);

  const isInnermost = submenu === null;
  // Waits for the measurement, since a hidden element can't take the focus. When a submenu closes,
  // its parent becomes the innermost level again and this brings the focus back to it.
  useLayoutEffect(() => {
    if (place.measured && isInnermost) level.current?.focus({ preventScroll: true });
  }, [place.measured, isInnermost]);

  // The depth keeps ids apart between open levels: the first entry of a submenu is orvu-menu-1-0.
  // `aria-activedescendant` points to the cursor's item by this id.
  const idOf = (index: number) => `orvu-menu-${depth}-${index}`;
  return (
    <>
      <div
        ref={level}
        class="orvu-menu"
        role="menu"
        tabIndex={-1}
        aria-activedescendant={cursor >= 0 ? idOf(cursor) : undefined}
        data-measured={place.measured}
        data-keys={menuByKeys.value}
        style={{ left: `${place.left}px`, top: `${place.top}px`, maxHeight: place.maxHeight && `${place.maxHeight}px` }}
        onKeyDown={acts.onKeyDown}
      >
        {entries.map((entry, index) => {
          // The index counts separators and captions too, so it agrees with `cursor` and
          // `submenu.index`.
          const id = idOf(index);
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
              onPress={acts.press}
              onPoint={acts.pointAt}
              onFocus={acts.setCursor}
            />
          );
        })}
      </div>
      {submenu && (
        <Menu
          key={submenu.index}
          {...besideItem(submenu.item)}
          entries={submenu.entries}
          depth={depth + 1}
          onCloseSelf={acts.closeSubmenu}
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

/** Measures the level as laid out, and again whenever its entries or its anchor change. It is hidden until then. */
function useMenuPlace(level: RefObject<HTMLElement | null>, entries: readonly MenuEntry[], position: MenuPosition) {
  // Taken apart because `position` is a new object on each render; the effect has to depend on its
  // values instead.
  const { x, y, flipOver, alignEnd } = position;
  const [place, setPlace] = useState({ left: x, top: y, maxHeight: 0, measured: false });
  // biome-ignore lint/correctness/useExhaustiveDependencies: other entries need other room
  useLayoutEffect(() => {
    if (!level.current) return;
    // `scrollHeight` is the height of the whole content, even while `maxHeight` cuts the level
    // short, so an earlier limit doesn't distort a new measurement.
    const { offsetWidth, scrollHeight } = level.current;
    const next = placeMenu(offsetWidth, scrollHeight, { x, y, flipOver, alignEnd });
    const isSame = (old: typeof next) =>
      old.left === next.left && old.top === next.top && old.maxHeight === next.maxHeight;
    // Keeping the old object spares a render when nothing moved. The first result is taken even if
    // its numbers are the same, as `measured` has to change for the level to appear.
    setPlace((old) => (old.measured && isSame(old) ? old : next));
  }, [level, entries, x, y, flipOver, alignEnd]);
  return place;
}
