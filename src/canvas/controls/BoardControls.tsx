/*
 * Chooses which controls float over a board, from its presentation, read-only and mode signals. A
 * running presentation replaces nearly everything with slide buttons. Otherwise the toolbar and
 * its sheet need an editable board, while search, notices and prompts need one that is not
 * embedded. The zoom control and the overlay layer are there in both of these cases.
 */
import { useState } from 'preact/hooks';
import { UnsavedNotice } from '../../components/notePane/SavingNotice';
import { IconButton } from '../../shared/controls/IconButton';
import { endPresentation, stepSlide } from '../commands/presentation';
import { CanvasSheet } from '../format/CanvasSheet';
import { focusBoard } from '../input/focusBoard';
import { AskHost } from '../overlays/AskPopover';
import { BoardOverlayLayer } from '../overlays/BoardOverlayLayer';
import { BoardSearchBar } from '../overlays/BoardSearchBar';
import { LinkPromptHost } from '../overlays/LinkPrompt';
import { ReviewBanner } from '../overlays/ReviewBanner';
import { ShortcutSheet } from '../overlays/ShortcutSheet';
import type { BoardSession } from '../session';
import { BoardToolbar } from './BoardToolbar';
import { InkPalette } from './InkPalette';
import { ZoomControl } from './ZoomControl';

/** A phone has no arrow keys and no Escape, and in full screen no top bar either. */
function PresentationControl({ session }: { readonly session: BoardSession }) {
  return (
    <div class="orvu-canvas-toolbar mod-slides" role="toolbar" aria-label="Presentation" data-canvas-chrome="">
      <IconButton icon="chevron-left" label="Previous slide" onClick={() => stepSlide(session, -1)} />
      <IconButton icon="chevron-right" label="Next slide" onClick={() => stepSlide(session, 1)} />
      <span class="orvu-canvas-sep" />
      <IconButton icon="x" label="End presentation" onClick={() => endPresentation(session)} />
    </div>
  );
}

function UnsavedBoard({ session: { store } }: { readonly session: BoardSession }) {
  // Reading `.value` while rendering subscribes the component, so the notice comes and goes with
  // the store's trouble.
  const trouble = store.trouble.value;
  if (!trouble) return null;
  return (
    <div class="orvu-canvas-unsaved" data-canvas-chrome="">
      <UnsavedNotice {...trouble} noun="work" onSaveAgain={() => store.flush()} />
    </div>
  );
}

/** All that floats above a board's world. */
export function BoardControls({ session }: { readonly session: BoardSession }) {
  // The hook stands before the early return because hooks must run in the same order on each
  // render. The component stays mounted during a presentation, so a sheet that was open is open
  // again afterwards.
  const [isSheetOpen, setSheetOpen] = useState(false);
  if (session.presentation.value) {
    return (
      <>
        <BoardOverlayLayer session={session} />
        <PresentationControl session={session} />
      </>
    );
  }
  // Turning read-only hides the sheet without resetting `isSheetOpen`, so it reappears once the
  // board can be edited again.
  const isEditable = !session.readOnly.value;
  const isScreen = session.mode.value !== 'embed';
  const closeSheet = () => {
    // First, so that a field of the sheet hands over its text.
    focusBoard(session);
    setSheetOpen(false);
  };
  // The toolbar's button closes the sheet through `closeSheet` too, so that way out also moves the
  // focus before the sheet unmounts.
  const toggleSheet = isSheetOpen ? closeSheet : () => setSheetOpen(true);
  return (
    <>
      {isEditable && <BoardToolbar session={session} sheetOpen={isSheetOpen} onToggleSheet={toggleSheet} />}
      {isEditable && isSheetOpen && <CanvasSheet onClose={closeSheet} />}
      {isScreen && <InkPalette session={session} />}
      <ZoomControl session={session} />
      {isScreen && (
        <div class="orvu-canvas-top">
          <BoardSearchBar session={session} />
          <UnsavedBoard session={session} />
          <ReviewBanner session={session} />
        </div>
      )}
      <BoardOverlayLayer session={session} />
      {isScreen && <AskHost session={session} />}
      {isScreen && <LinkPromptHost session={session} />}
      {isScreen && <ShortcutSheet session={session} />}
    </>
  );
}
