import { insideWindow } from '../insideWindow';

/** Least space to the edges of the window. */
const menuMargin = 8;
/** How far a submenu lies over the item that it belongs to. */
const submenuOverlap = 4;

export interface MenuPosition {
  readonly x: number;
  readonly y: number;
  /** The menu ends at `x` instead of starting there. */
  readonly alignEnd?: boolean | undefined;
  /** The item that a submenu belongs to. */
  readonly flipOver?: ItemEdges | undefined;
}

export interface ItemEdges extends Pick<DOMRectReadOnly, 'left' | 'right' | 'top' | 'bottom'> {
  /** Where the item's own menu starts. */
  readonly menuLeft: number;
}

/** Where the submenu of an item opens, as long as there is room. */
export function besideItem(item: ItemEdges): MenuPosition {
  return { x: item.right - submenuOverlap, y: item.top - submenuOverlap, flipOver: item };
}

type MenuArea = Pick<DOMRectReadOnly, 'left' | 'right' | 'top' | 'bottom'>;

let menuArea = (): MenuArea => ({ left: 0, top: 0, right: window.innerWidth, bottom: window.innerHeight });

/** Has menus stay in an element from now on, where the app is only a part of the window. */
export function keepMenusIn(element: Element): void {
  menuArea = () => element.getBoundingClientRect();
}

/** Where a menu of this size goes, and how high it can be there. */
export function placeMenu(width: number, height: number, { x, y, alignEnd, flipOver }: MenuPosition) {
  const area = menuArea();
  let left = alignEnd ? x - width : x;
  let top = y;
  let maxHeight = area.bottom - area.top - 2 * menuMargin;
  if (flipOver && x + width > area.right - menuMargin) {
    left = flipOver.left - width + submenuOverlap;
    // With no room on either side, as on most phones, the submenu would lie over its own item and take the press that
    // was meant for that. It unfolds below the item instead, or above it where there is more room, and scrolls there.
    if (left < area.left + menuMargin) {
      const below = area.bottom - menuMargin - flipOver.bottom;
      const above = flipOver.top - area.top - menuMargin;
      const opensBelow = height <= below || below >= above;
      maxHeight = opensBelow ? below : above;
      left = flipOver.menuLeft;
      top = opensBelow ? flipOver.bottom : flipOver.top - Math.min(height, above);
    }
  }
  const shownHeight = Math.min(height, maxHeight);
  return {
    left: area.left + insideWindow(left - area.left, width, area.right - area.left, menuMargin),
    top: area.top + insideWindow(top - area.top, shownHeight, area.bottom - area.top, menuMargin),
    maxHeight,
    measured: true,
  };
}
