import { insideWindow } from '../insideWindow';

export type AnchorEdges = Pick<DOMRectReadOnly, 'left' | 'top' | 'right' | 'bottom'>;
export type PopoverSide = 'bottom' | 'top';
export type PopoverAlign = 'start' | 'end';

/** Space between a control and its popover. */
const popoverGap = 4;
/** Least space to the edges of the window. */
const popoverMargin = 8;

/** Where a panel goes: on the wished side of its anchor or else on the other, and always inside the window. */
export function placePopover(panel: HTMLElement, anchor: AnchorEdges, side: PopoverSide, align: PopoverAlign) {
  const { offsetWidth: width, offsetHeight: height } = panel;
  const below = anchor.bottom + popoverGap;
  const above = anchor.top - popoverGap - height;
  const fitsBelow = below + height <= window.innerHeight - popoverMargin;
  const fitsAbove = above >= popoverMargin;
  const goesBelow = side === 'bottom' ? fitsBelow || !fitsAbove : fitsBelow && !fitsAbove;
  return {
    left: insideWindow(align === 'end' ? anchor.right - width : anchor.left, width, window.innerWidth, popoverMargin),
    top: insideWindow(goesBelow ? below : above, height, window.innerHeight, popoverMargin),
    measured: true,
  };
}
