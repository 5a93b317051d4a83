/*
 * Draws the one open popover and keeps it at its control. `PopoverHost` reads the request from
 * `popoverState` and hands it to `Popover`, which measures its panel, moves it and then takes the
 * focus. A new request has a new `seq` and so mounts a fresh panel, while a refresh keeps `seq`
 * and only moves the one that is there.
 */
import type { ComponentChildren } from 'preact';
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { closeFromOutside } from '../closeFromOutside';
import { takeEscape } from '../keyboard';
import { type AnchorEdges, type PopoverAlign, type PopoverSide, placePopover } from './placePopover';
import { closePopover, currentPopover, popoverHolds, popoverOpen, refreshPopover } from './popoverState';

interface PopoverProps {
  readonly anchor: AnchorEdges;
  readonly side: PopoverSide;
  readonly align: PopoverAlign;
  readonly label: string;
  readonly class: string;
  /** Opened out of a dialog, so it has to lie above it. */
  readonly overDialog?: boolean;
  readonly children: ComponentChildren;
}

/** A panel at a control. It stays inside the window while its content grows and shrinks. */
export function Popover({ anchor, side, align, label, class: classes, overDialog, children }: PopoverProps) {
  const panel = useRef<HTMLDivElement>(null);
  // A first guess, since the panel has no size before it is drawn. The layout effect corrects it
  // before the browser paints.
  const [place, setPlace] = useState({ left: anchor.left, top: anchor.bottom, measured: false });

  useLayoutEffect(() => {
    const element = panel.current;
    if (!element) return;
    const update = () => {
      const next = placePopover(element, anchor, side, align);
      // Handing back the old object skips a render. The observer also reports once as soon as it
      // starts, mostly with the place that `update()` has just set.
      setPlace((old) => (old.measured && old.left === next.left && old.top === next.top ? old : next));
    };
    update();
    const observer = new ResizeObserver(update);
    observer.observe(element);
    return () => observer.disconnect();
  }, [anchor, side, align]);

  useLayoutEffect(() => {
    // Content that has already focused something of its own, such as a field, keeps the focus.
    if (place.measured && !panel.current?.contains(document.activeElement)) panel.current?.focus();
  }, [place.measured]);

  return (
    <div
      ref={panel}
      class={classes}
      data-orvu-popover
      data-over-dialog={overDialog}
      data-measured={place.measured}
      role="dialog"
      aria-label={label}
      tabIndex={-1}
      style={{ left: `${place.left}px`, top: `${place.top}px` }}
      onKeyDown={(event) => takeEscape(event, closePopover)}
    >
      {children}
    </div>
  );
}

/** Draws the open popover and closes it when a person turns to something else. */
export function PopoverHost() {
  useEffect(
    () => closeFromOutside({ open: popoverOpen, holds: popoverHolds, close: closePopover, refresh: refreshPopover }),
    [],
  );
  // Reading `.value` here subscribes the host, so opening, refreshing and closing each draw it
  // again.
  const popover = currentPopover.value;
  if (!popover) return null;
  const { seq, anchor, side = 'bottom', align = 'start', label = 'Options', dialog, render } = popover;
  return (
    <Popover
      key={seq}
      anchor={anchor}
      side={side}
      align={align}
      label={label}
      class={popover.class ?? 'orvu-popover'}
      overDialog={dialog !== null}
    >
      {render()}
    </Popover>
  );
}
