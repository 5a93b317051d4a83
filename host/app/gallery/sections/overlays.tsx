import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { TrustBadge } from '../../../../src/shared/blocks/TrustBadge';
import { SegmentedButtons } from '../../../../src/shared/controls/SegmentedButtons';
import { ConfirmDialog, PromptDialog } from '../../../../src/shared/dialog/DialogHost';
import { confirm, prompt } from '../../../../src/shared/dialog/dialogState';
import { Modal } from '../../../../src/shared/dialog/Modal';
import { Icon } from '../../../../src/shared/icons/Icon';
import { Menu } from '../../../../src/shared/menu/Menu';
import { type MenuEntry, openMenu } from '../../../../src/shared/menu/menuState';
import { Popover } from '../../../../src/shared/popover/Popover';
import { openPopover } from '../../../../src/shared/popover/popoverState';
import { toast } from '../../../../src/shared/toast/toast';
import { useRowWindow } from '../../../../src/shared/windowedList/useRowWindow';
import type { GallerySection } from '../section';

export const overlaySections: readonly GallerySection[] = [
  { title: 'Menu', Samples: Menus },
  { title: 'Popover', Samples: Popovers },
  { title: 'Questions', Samples: Questions },
  { title: 'Dialog', Samples: Dialogs },
  { title: 'Toast', Samples: Toasts },
  { title: 'Long list: 50,000 rows', Samples: LongList },
];

const nothing = () => {};

/** A small screen on which an overlay lies still: it takes no focus and no press. */
function StillScreen({ height, children }: { readonly height: number; readonly children: ComponentChildren }) {
  return (
    <div class="gallery-screen" style={{ height: `${height}px` }} inert>
      {children}
    </div>
  );
}

const noteMenu: readonly MenuEntry[] = [
  { heading: 'Putting the garden to bed' },
  { label: 'Open to the right', icon: 'columns-2', desktopOnly: true },
  { label: 'Pin', icon: 'pin', kbd: '⌘P', run: () => toast('Pinned') },
  { label: 'Read only', icon: 'lock', checked: true, keepOpen: true },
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
        <Menu entries={noteMenu} x={16} y={16} depth={0} onCloseSelf={nothing} />
      </StillScreen>
      <OpenButton label="Open" onOpen={(button) => openMenu(button, noteMenu)} />
    </div>
  );
}

function OpenButton({ label, onOpen }: { readonly label: string; readonly onOpen: (button: HTMLElement) => void }) {
  return (
    <button type="button" class="orvu-btn" onClick={(event) => onOpen(event.currentTarget)}>
      {label}
    </button>
  );
}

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

const widths = [
  { id: 'normal', label: 'Normal' },
  { id: 'wide', label: 'Wide' },
] as const;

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

const deletion = {
  title: 'Delete “Seed box”?',
  body: 'It goes to the trash, and two notes link to it.',
  confirmLabel: 'Delete',
  destructive: true,
};
const naming = { title: 'New folder', label: 'Name', value: 'Beds next year', confirmLabel: 'Create' };

function Questions() {
  return (
    <div class="gallery-stack">
      <StillScreen height={230}>
        <ConfirmDialog request={deletion} onAnswer={nothing} />
      </StillScreen>
      <StillScreen height={230}>
        <PromptDialog request={naming} onAnswer={nothing} />
      </StillScreen>
      <div class="gallery-row">
        <OpenButton label="Ask yes or no" onOpen={() => void confirm(deletion)} />
        <OpenButton label="Ask for a name" onOpen={() => void prompt(naming)} />
      </div>
    </div>
  );
}

function Dialogs() {
  const [open, setOpen] = useState(false);
  const close = () => setOpen(false);
  return (
    <>
      <OpenButton label="Open a wide one" onOpen={() => setOpen(true)} />
      {open && (
        <Modal title="What the neighbours grow" size="wide" onClose={close}>
          <Rows />
        </Modal>
      )}
    </>
  );
}

function Toasts() {
  const undo = { label: 'Undo', run: () => toast('“Seed box” is back') };
  return (
    <div class="gallery-stack">
      <div class="gallery-flush">
        <div class="orvu-toast mod-warning">
          <Icon name="triangle-alert" />
          <div>Inside a page it is a warning that stays.</div>
        </div>
      </div>
      <div class="gallery-row">
        <OpenButton label="Done" onOpen={() => toast('Moved to Garden', undo)} />
        <OpenButton
          label="Failed"
          onOpen={() => toast('The disk is full. Your text is still here.', undefined, 'error')}
        />
        <OpenButton
          label="Under way"
          onOpen={() =>
            toast('12 of 40 pictures', undefined, 'success', undefined, {
              title: 'Bringing in pictures',
              progress: { done: 12, total: 40 },
            })
          }
        />
      </div>
    </div>
  );
}

function LongList() {
  return (
    <div class="gallery-list gallery-flush">
      <Rows />
    </div>
  );
}

function Rows() {
  const { root, slices } = useRowWindow([50_000], false);
  const { first = 0, count = 0, padTop = 0, padBottom = 0 } = slices[0] ?? {};
  const numbers = Array.from({ length: count }, (_, index) => first + index + 1);
  return (
    <div ref={root}>
      <div data-orvu-win="0">
        {padTop > 0 && <div data-orvu-win-pad style={{ height: `${padTop}px` }} />}
        {numbers.map((number) => (
          <button key={number} type="button" class="orvu-list-row">
            <Icon name="file-text" />
            <span class="orvu-row-label">Note {number}</span>
          </button>
        ))}
        {padBottom > 0 && <div data-orvu-win-pad style={{ height: `${padBottom}px` }} />}
      </div>
    </div>
  );
}
