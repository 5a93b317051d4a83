/*
 * Shows a text field near a world point and hands its text to insertMermaid. The dialog is open as
 * long as session.mermaid holds a point, so closing means setting that to null and then giving the
 * focus back to the board. The text itself stays in the textarea and is read through the ref at
 * the moment of inserting.
 */
import { useState } from 'preact/hooks';
import { TextButton } from '../../shared/controls/TextButton';
import { runFieldKey } from '../../shared/keyboard';
import { shortcutPlatform } from '../../shared/shortcuts/shortcutKeys';
import { pointStyle } from '../board/boxStyle';
import type { Point } from '../geometry/rects';
import { insertMermaid } from '../host/runBoardOps';
import { focusBoard } from '../input/focusBoard';
import type { BoardSession } from '../session';
import { insideBoard, screenPlace } from './screenPlace';
import { useFocusOnOpen } from './useFocusOnOpen';

/**
 * World to screen comes first, then insideBoard uses this size to keep the whole box in view.
 */
const dialogSize = { width: 360, height: 220 };

/** Turns the text of a flowchart into cards at the world point `at`. It stays open when the text is refused. */
export function DiagramImportDialog({ session, at }: { readonly session: BoardSession; readonly at: Point }) {
  const field = useFocusOnOpen<HTMLTextAreaElement>();
  // Only blankness is state, so typing renders again just when the text turns from blank to filled
  // or back.
  const [isBlank, setBlank] = useState(true);
  const close = () => {
    session.mermaid.value = null;
    focusBoard(session);
  };
  const insert = () => {
    const text = field.current?.value ?? '';
    // Blank text is tested here too, since the key shortcut calls this without passing the
    // disabled button. A falsy result from insertMermaid skips the close, so the typed text is
    // kept.
    if (text.trim() !== '' && insertMermaid(session, text, at)) close();
  };
  return (
    <div
      class="orvu-canvas-mermaid"
      role="dialog"
      aria-label="Insert Mermaid flowchart"
      data-canvas-chrome=""
      style={pointStyle(insideBoard(session.camera, screenPlace(session.camera, at), dialogSize))}
      onKeyDown={(event) =>
        runFieldKey(event, { Escape: close, ...((event.metaKey || event.ctrlKey) && { Enter: insert }) })
      }
    >
      <textarea
        ref={field}
        class="orvu-textarea"
        aria-label="Mermaid flowchart"
        placeholder={'graph LR\n  A[Idea] --> B{Decide}'}
        spellcheck={false}
        autocapitalize="off"
        onInput={(event) => setBlank(event.currentTarget.value.trim() === '')}
      />
      <div class="orvu-canvas-mermaid-actions">
        <TextButton label="Cancel" mods="mod-ghost" onClick={close} />
        <TextButton
          label="Insert"
          mods="mod-primary"
          title={shortcutPlatform() === 'meta' ? '⌘Enter' : 'Ctrl+Enter'}
          disabled={isBlank}
          onClick={insert}
        />
      </div>
    </div>
  );
}
