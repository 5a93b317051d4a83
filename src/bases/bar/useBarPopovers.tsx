import { type ReadonlySignal, useSignal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useLayoutEffect } from 'preact/hooks';
import type { PopoverAlign } from '../../shared/popover/placePopover';
import { closePopover, currentPopover, openPopover } from '../../shared/popover/popoverState';
import type { BarState } from './barState';

/** The popovers of a view bar by id, with their names. */
const popoverLabels = {
  'base-views': 'Views',
  'base-results': 'Results',
  'base-sort': 'Sort',
  'base-filter': 'Filters',
  'base-columns': 'Properties',
} as const;

export type ViewBarPopoverId = keyof typeof popoverLabels;

const viewBarPopoverIds = Object.keys(popoverLabels);

type Body = (bar: BarState) => ComponentChildren;

/** The bar that opened the last of these popovers. A note may hold several bars. */
let viewBarPopoverOwner: unknown = null;

function ViewBarPopoverBody({ bar, body }: { readonly bar: ReadonlySignal<BarState>; readonly body: Body }) {
  return <>{body(bar.value)}</>;
}

/** The id of the popover that a bar has open. */
function openIdOf(bar: unknown): string | null {
  const id = currentPopover.value?.id ?? '';
  return viewBarPopoverOwner === bar && viewBarPopoverIds.includes(id) ? id : null;
}

/** Opens the popovers of a bar. They follow its state while they are open, and close when it goes. */
export function useBarPopovers(state: BarState) {
  const bar = useSignal(state);
  useLayoutEffect(() => {
    bar.value = state;
  });
  useLayoutEffect(
    () => () => {
      if (openIdOf(bar)) closePopover();
      if (viewBarPopoverOwner === bar) viewBarPopoverOwner = null;
    },
    [],
  );
  return {
    openId: openIdOf(bar),
    open(anchor: HTMLElement, id: ViewBarPopoverId, body: Body, align: PopoverAlign = 'start'): void {
      viewBarPopoverOwner = bar;
      const options = { id, label: popoverLabels[id], align, class: 'orvu-popover orvu-base-popover' };
      openPopover(anchor, () => <ViewBarPopoverBody bar={bar} body={body} />, options);
    },
  };
}
