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

/** Where a menu of this size goes. */
export function placeMenu(width: number, height: number, { x, y, alignEnd, flipOver }: MenuPosition) {
  let left = alignEnd ? x - width : x;
  let top = y;
  if (flipOver && x + width > window.innerWidth - menuMargin) {
    left = flipOver.left - width + submenuOverlap;
    // With no room on either side, as on most phones, the submenu would lie over its own item and take the press that
    // was meant for that. It unfolds below the item instead, or above it at the foot of the window.
    if (left < menuMargin) {
      const fitsBelow = flipOver.bottom + height <= window.innerHeight - menuMargin;
      left = flipOver.menuLeft;
      top = fitsBelow ? flipOver.bottom : flipOver.top - height;
    }
  }
  return {
    left: insideWindow(left, width, window.innerWidth, menuMargin),
    top: insideWindow(top, height, window.innerHeight, menuMargin),
    measured: true,
  };
}
