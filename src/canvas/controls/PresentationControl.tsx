import { IconButton } from '../../shared/controls/IconButton';
import { endPresentation, stepSlide } from '../commands/presentation';
import type { BoardSession } from '../session';

/** A phone has no arrow keys and no Escape, and in full screen no top bar either. */
export function PresentationControl({ session }: { readonly session: BoardSession }) {
  return (
    <div class="orvu-canvas-toolbar mod-slides" role="toolbar" aria-label="Presentation" data-canvas-chrome="">
      <IconButton icon="chevron-left" label="Previous slide" onClick={() => stepSlide(session, -1)} />
      <IconButton icon="chevron-right" label="Next slide" onClick={() => stepSlide(session, 1)} />
      <span class="orvu-canvas-sep" />
      <IconButton icon="x" label="End presentation" onClick={() => endPresentation(session)} />
    </div>
  );
}
