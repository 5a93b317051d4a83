/*
 * Shows dialogs, peek windows and sheets in two ways: held still inside a small framed screen, and
 * opened for real by a button. The still ones are given fixed data and, where they need one, a
 * handler that does nothing. The real questions go through the shared confirm and prompt calls,
 * while the larger dialogs are mounted here according to local state. Their content is the long
 * list borrowed from the list samples.
 */
import { useState } from 'preact/hooks';
import { PeekWindow } from '../../../../src/components/peeks/PeekWindow';
import { IconButton } from '../../../../src/shared/controls/IconButton';
import { ConfirmDialog, PromptDialog } from '../../../../src/shared/dialog/DialogHost';
import { confirm, prompt } from '../../../../src/shared/dialog/dialogState';
import { Modal } from '../../../../src/shared/dialog/Modal';
import { Icon } from '../../../../src/shared/icons/Icon';
import { OpenButton, StillScreen } from '../samples';
import type { GallerySection } from '../section';
import { ManyRows } from './lists';

export const dialogSections: readonly GallerySection[] = [
  { title: 'Questions', Samples: Questions },
  { title: 'Dialogs', Samples: Dialogs },
  { title: 'Peek window', Samples: Peek },
  { title: 'Sheets', Samples: Sheets },
];

/**
 * Answering a still dialog must not take it off the page, so its answer goes nowhere.
 */
const nothing = () => {};

/**
 * Used twice, by the still dialog and by the real question, so both show the same words.
 */
const deletion = {
  title: 'Delete “Seed box”?',
  body: 'It goes to the trash, and two notes link to it.',
  confirmLabel: 'Delete',
  destructive: true,
};
const naming = { title: 'New folder', label: 'Name', value: 'Beds next year', confirmLabel: 'Create' };

/**
 * The buttons drop the answers of confirm and prompt with void, since nothing here depends on
 * them.
 */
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
  // One value instead of two flags, so the two dialogs can never be open together. Null means none
  // is, and close sets it back for both.
  const [open, setOpen] = useState<'wide' | 'own head' | null>(null);
  const close = () => setOpen(null);
  return (
    <div class="gallery-row">
      <OpenButton label="Open a wide one" onOpen={() => setOpen('wide')} />
      <OpenButton label="With a head of its own" onOpen={() => setOpen('own head')} />
      {open === 'wide' && (
        <Modal title="What the neighbours grow" size="wide" onClose={close}>
          <ManyRows />
        </Modal>
      )}
      {open === 'own head' && (
        <Modal title="Find a note" size="wide" onClose={close} head={<SearchHead onClose={close} />}>
          <ManyRows />
        </Modal>
      )}
    </div>
  );
}

/**
 * Replaces the usual head of the modal through its head prop, so it brings its own close button.
 * Dialogs passes the same close function here and to the modal, and both ways of closing end in
 * the same state.
 */
function SearchHead({ onClose }: { readonly onClose: () => void }) {
  return (
    <>
      <label class="orvu-field">
        <Icon name="search" />
        <input class="orvu-input" type="search" placeholder="Search" aria-label="Search" data-orvu-focus />
      </label>
      <IconButton icon="x" label="Close" size={16} onClick={onClose} />
    </>
  );
}

/**
 * One window is open and unpinned, the other pinned, collapsed and with unsaved changes, so two
 * samples cover both values of all three flags.
 */
function Peek() {
  const card = { id: 'card', kind: 'url', target: 'https://example.org/soil', x: 12, y: 12, w: 334, h: 220 } as const;
  // Takes x, width and height from the card and changes the rest. The card ends at 12 + 220 = 232,
  // so 244 leaves a gap of 12 below it. Of the screen height of 300 that leaves 56, which is why
  // the lower window is the collapsed one.
  const note = { ...card, id: 'note', kind: 'note', target: 'Soil notes.md', y: 244 } as const;
  return (
    <StillScreen height={300}>
      <PeekWindow peek={{ ...card, pinned: false, collapsed: false, dirty: false }} />
      <PeekWindow peek={{ ...note, pinned: true, collapsed: true, dirty: true }} />
    </StillScreen>
  );
}

/**
 * Markup and classes only, with no sheet component behind them and no handlers. The side sheet
 * gets its width through the custom property --sheet-w, which is left to the stylesheet to apply.
 */
function Sheets() {
  return (
    <div class="gallery-stack">
      <StillScreen height={220}>
        <div class="orvu-canvas-sheet">
          <div class="orvu-sheet-handle" />
          <div class="orvu-canvas-sheet-body">From below, dragged by its handle</div>
        </div>
      </StillScreen>
      <StillScreen height={160}>
        <div class="orvu-side-sheet" style={{ '--sheet-w': '200px' }}>
          <div class="orvu-modal-head">From the side</div>
        </div>
      </StillScreen>
    </div>
  );
}
