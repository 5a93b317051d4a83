import { useState } from 'preact/hooks';
import { UnsavedNotice } from '../../components/notePane/SavingNotice';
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
import { PresentationControl } from './PresentationControl';
import { ZoomControl } from './ZoomControl';

function UnsavedBoard({ session: { store } }: { readonly session: BoardSession }) {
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
  const [isSheetOpen, setSheetOpen] = useState(false);
  if (session.presentation.value) {
    return (
      <>
        <BoardOverlayLayer session={session} />
        <PresentationControl session={session} />
      </>
    );
  }
  const isEditable = !session.readOnly.value;
  const isScreen = session.mode.value !== 'embed';
  const closeSheet = () => {
    // First, so that a field of the sheet hands over its text.
    focusBoard(session);
    setSheetOpen(false);
  };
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
