/*
 * Stacks the overlays that lie over a board and decides from the session's signals which of them
 * are mounted. The dim, the search flash and the laser trail are mounted throughout and return
 * null by themselves.
 */
import { canvasSettings } from '../boardSettings';
import type { BoardSession } from '../session';
import { SearchFlash } from './BoardSearchBar';
import { DiagramImportDialog } from './DiagramImportDialog';
import { FocusDim } from './FocusDim';
import { LaserTrail } from './LaserTrail';
import { Minimap } from './Minimap';

/** The overlays that stay during a presentation and in an embedded board. */
export function BoardOverlayLayer({ session }: { readonly session: BoardSession }) {
  const mode = session.mode.value;
  const hasMinimap = canvasSettings.value.minimap && mode !== 'embed' && !session.presentation.value;
  // Outside edit mode the stored point is ignored here, not cleared.
  const diagramAt = mode === 'edit' ? session.mermaid.value : null;
  return (
    <>
      <FocusDim session={session} />
      <SearchFlash session={session} />
      {hasMinimap && <Minimap session={session} />}
      <LaserTrail session={session} />
      {diagramAt && <DiagramImportDialog session={session} at={diagramAt} />}
    </>
  );
}
