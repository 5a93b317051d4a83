/*
 * Shows menus, popovers and toasts, each as a still picture beside buttons that open the real
 * thing. The still and the opened version are fed from the same entries, options or messages, so a
 * change to a sample shows in both. The section list can stand first because the sample functions
 * are hoisted, and the constants they read are needed only once a section renders.
 */
import { signal } from '@preact/signals';
import { useState } from 'preact/hooks';
import { TrustBadge } from '../../../../src/shared/blocks/TrustBadge';
import { SegmentedButtons } from '../../../../src/shared/controls/SegmentedButtons';
import { Icon } from '../../../../src/shared/icons/Icon';
import { Menu } from '../../../../src/shared/menu/Menu';
import { type MenuEntry, openMenu } from '../../../../src/shared/menu/menuState';
import { Popover } from '../../../../src/shared/popover/Popover';
import { openPopover } from '../../../../src/shared/popover/popoverState';
import { ShownToast } from '../../../../src/shared/toast/ToastHost';
import { type Toast, toast } from '../../../../src/shared/toast/toast';
import { OpenButton, StillScreen } from '../samples';
import type { GallerySection } from '../section';

export const overlaySections: readonly GallerySection[] = [
  { title: 'Menu', Samples: Menus },
  { title: 'Popover', Samples: Popovers },
  { title: 'Toast', Samples: Toasts },
];

const nothing = () => {};

/**
 * Lives outside the component, so the still menu and the opened one show the same tick.
 */
const isReadOnly = signal(true);

/**
 * A function and not a list, because the tick is read from the signal when the entries are made.
 * The still menu calls it while rendering, and so renders again when the signal changes; openMenu
 * is handed the function itself. Between them the entries show a heading, a shortcut, a submenu, a
 * separator, and disabled and dangerous items.
 */
const noteMenu = (): readonly MenuEntry[] => [
  { heading: 'Putting the garden to bed' },
  { label: 'Open to the right', icon: 'columns-2', desktopOnly: true },
  { label: 'Pin', icon: 'pin', kbd: '⌘P', run: () => toast('Pinned') },
  {
    label: 'Read only',
    icon: 'lock',
    checked: isReadOnly.value,
    keepOpen: true,
    // Flips the signal in place; with keepOpen set on the entry, the new tick can be seen without
    // opening the menu again.
    run: () => (isReadOnly.value = !isReadOnly.value),
  },
  {
    label: 'Move to…',
    icon: 'folder-input',
    items: [{ label: 'Garden' }, { label: 'Kitchen' }, { label: 'Trips', disabled: true }],
  },
  { label: 'Share', icon: 'share', disabled: true },
  'sep',
  { label: 'Delete', icon: 'trash-2', danger: true, run: () => toast('Moved to the trash') },
];

function Menus() {
  return (
    <div class="gallery-stack">
      <StillScreen height={308}>
        <Menu entries={noteMenu()} x={16} y={16} depth={0} onCloseSelf={nothing} />
      </StillScreen>
      <OpenButton label="Open" onOpen={(button) => openMenu(button, noteMenu)} />
    </div>
  );
}

/**
 * A made-up rectangle in place of a button, 44 wide and 12 high, for the still popover to hang
 * from.
 */
const still = { left: 16, top: 0, right: 60, bottom: 12 };

function Popovers() {
  return (
    <div class="gallery-stack">
      <StillScreen height={172}>
        <Popover anchor={still} side="bottom" align="start" label="View" class="orvu-popover">
          <ViewOptions />
        </Popover>
      </StillScreen>
      <OpenButton label="Open" onOpen={(button) => openPopover(button, () => <ViewOptions />, { label: 'View' })} />
    </div>
  );
}

/**
 * The const assertion keeps the ids as literals, so the state in ViewOptions accepts 'normal' or
 * 'wide' and no other string.
 */
const widths = [
  { id: 'normal', label: 'Normal' },
  { id: 'wide', label: 'Wide' },
] as const;

/**
 * Mounted once in the still popover and again in each opened one. The picked width is local state,
 * so picking in one leaves the other alone, and a newly mounted one starts at 'normal'.
 */
function ViewOptions() {
  const [width, setWidth] = useState<(typeof widths)[number]['id']>('normal');
  return (
    <>
      <div class="orvu-popover-head">View</div>
      <div class="orvu-popover-row">
        <span>Width</span>
        <SegmentedButtons label="Width" value={width} options={widths} onPick={setWidth} />
      </div>
      <div class="orvu-popover-row">
        <span>Safety</span>
        <TrustBadge kind="e2ee" />
      </div>
    </>
  );
}

/**
 * Name and height belong to the gallery, as button label and still height; the rest is the toast
 * itself. Names serve as keys and must differ. A longer text or an added title needs a new height.
 */
const toasts: readonly (Toast & { readonly name: string; readonly height: number })[] = [
  {
    name: 'Done',
    height: 76,
    tone: 'success',
    text: 'Moved to Garden',
    action: { label: 'Undo', run: () => toast('“Seed box” is back') },
  },
  { name: 'Failed', height: 92, tone: 'error', text: 'The disk is full. Your text is still here.' },
  {
    name: 'Under way',
    height: 98,
    tone: 'success',
    title: 'Bringing in pictures',
    text: '12 of 40 pictures',
    progress: { done: 12, total: 40 },
  },
];

/**
 * Each message is drawn still and can also be sent for real. The rest patterns take the gallery's
 * own fields off first. For the real toast, text, action and tone go by position, and what is left
 * travels as extra: title and progress for 'Under way', an empty object for 'Done'.
 */
function Toasts() {
  return (
    <div class="gallery-stack">
      {toasts.map(({ name, height, ...message }) => (
        <StillScreen key={name} height={height}>
          <ShownToast {...message} />
        </StillScreen>
      ))}
      <div class="gallery-row">
        {toasts.map(({ name, height, text, action, tone, ...extra }) => (
          <OpenButton key={name} label={name} onOpen={() => toast(text, action, tone, undefined, extra)} />
        ))}
      </div>
      <div class="gallery-flush">
        <div class="orvu-toast mod-warning">
          <Icon name="triangle-alert" />
          <div>Inside a page it is a warning that stays.</div>
        </div>
      </div>
    </div>
  );
}
