/*
 * Draws a dialog that can be resized and closed with Escape, and looks after the focus while it is
 * open. Two listeners on the document do this, one for the focus and one for the keys, and both
 * are removed on unmount. The width follows the grip in local state, while onWidth goes to the
 * grip itself.
 */
import type { ComponentChildren } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { rememberFocus } from '../../shared/focus';
import { WidthGrip, type WidthGripProps } from './WidthGrip';

interface SideSheetProps extends Pick<WidthGripProps, 'min' | 'max' | 'onWidth'> {
  readonly label: string;
  /** What it opens with. */
  readonly width: number;
  readonly onClose: () => void;
  readonly head: ComponentChildren;
  readonly foot?: ComponentChildren;
  readonly children: ComponentChildren;
}

/** A dialog at the side that leaves the page usable. When it closes, the focus goes to where it last was outside. */
export function SideSheet({ label, width, min, max, onWidth, onClose, head, foot, children }: SideSheetProps) {
  const sheet = useRef<HTMLDivElement>(null);
  const [shownWidth, setShownWidth] = useState(width);
  useLayoutEffect(() => {
    // Taken before the sheet moves the focus inside, or it would remember its own content.
    let giveFocusBack = rememberFocus(document.activeElement);
    const onFocusIn = ({ target }: FocusEvent) => {
      // Focus within the sheet is ignored, so the last place outside is kept for the way back.
      if (target instanceof Element && !sheet.current?.contains(target)) giveFocusBack = rememberFocus(target);
    };
    sheet.current?.querySelector<HTMLElement>('[data-orvu-focus]')?.focus();
    document.addEventListener('focusin', onFocusIn);
    return () => {
      document.removeEventListener('focusin', onFocusIn);
      giveFocusBack();
    };
  }, []);
  useLayoutEffect(() => {
    const onKeyDown = ({ key, defaultPrevented }: KeyboardEvent) => {
      if (key !== 'Escape' || defaultPrevented) return;
      // An open menu, popover or modal has the first claim on Escape, so the sheet stays until
      // those are gone.
      if (!document.querySelector('.orvu-menu, [data-orvu-popover], .orvu-modal')) onClose();
    };
    document.addEventListener('keydown', onKeyDown);
    return () => document.removeEventListener('keydown', onKeyDown);
  }, [onClose]);
  return (
    <div
      ref={sheet}
      class="orvu-side-sheet"
      role="dialog"
      aria-label={label}
      style={{ '--sheet-w': `${shownWidth}px` }}
    >
      <WidthGrip label="Resize the sheet" width={shownWidth} onMove={setShownWidth} {...{ min, max, onWidth }} />
      <div class="orvu-side-sheet-head">{head}</div>
      <div class="orvu-scroll">{children}</div>
      {foot && <div class="orvu-side-sheet-foot">{foot}</div>}
    </div>
  );
}
