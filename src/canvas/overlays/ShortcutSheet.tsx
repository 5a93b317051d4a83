/*
 * Renders the shortcut groups from cheatsheetGroups as a dialog, one section for each group and
 * one row for each action with its chords. The session's cheatsheet signal alone decides whether
 * it is open, so other code can open or close it by setting that. Wheel events stop at the
 * scrolling body and do not bubble up to the board.
 */
import { PanelSection } from '../../shared/blocks/PanelSection';
import { IconButton } from '../../shared/controls/IconButton';
import { focusBoard } from '../input/focusBoard';
import type { BoardSession } from '../session';
import { cheatsheetGroups } from '../shortcuts/chordText';

/** Lists the board's shortcuts, while the session asks for that. */
export function ShortcutSheet({ session }: { readonly session: BoardSession }) {
  if (!session.cheatsheet.value) return null;
  // Hides the sheet by its signal, then gives the focus back to the board so that keys work there
  // again.
  const close = () => {
    session.cheatsheet.value = false;
    focusBoard(session);
  };
  return (
    <div class="orvu-canvas-cheatsheet" role="dialog" aria-label="Canvas shortcuts" data-canvas-chrome="">
      <div class="orvu-canvas-cheatsheet-head">
        <h2>Canvas shortcuts</h2>
        <IconButton icon="x" label="Close" title="Close (Esc)" onClick={close} />
      </div>
      <div class="orvu-canvas-cheatsheet-body" onWheel={(event) => event.stopPropagation()}>
        {cheatsheetGroups().map(({ name, rows }) => (
          <PanelSection key={name} label={name}>
            {rows.map(({ label, chords }) => (
              <div key={label} class="orvu-canvas-cheatsheet-row">
                <span>{label}</span>
                {chords.map((chord) => (
                  <kbd key={chord} class="orvu-kbd">
                    {chord}
                  </kbd>
                ))}
              </div>
            ))}
          </PanelSection>
        ))}
      </div>
    </div>
  );
}
