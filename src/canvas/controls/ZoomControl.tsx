import { useComputed } from '@preact/signals';
import { IconButton } from '../../shared/controls/IconButton';
import { zoomByFactor, zoomToActual, zoomToFit } from '../commands/zoom';
import type { BoardSession } from '../session';
import { shortcutHint } from '../shortcuts/chordText';

const zoomStepFactor = 1.25;

/** A pan or a pinch doesn't draw it again: the level is a signal of its own. */
export function ZoomControl({ session }: { readonly session: BoardSession }) {
  const level = useComputed(() => `${Math.round(session.camera.view.value.zoom * 100)}%`);
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own
    <div class="orvu-canvas-zoom" role="group" aria-label="Zoom" data-canvas-chrome="">
      <IconButton icon="zoom-out" label="Zoom out" onClick={() => zoomByFactor(session, 1 / zoomStepFactor)} />
      <button
        type="button"
        class="orvu-btn mod-ghost mod-sm orvu-tnum"
        title={`Reset to 100%${shortcutHint('Zoom to 100%')}`}
        onClick={() => zoomToActual(session)}
      >
        {level}
      </button>
      <IconButton icon="zoom-in" label="Zoom in" onClick={() => zoomByFactor(session, zoomStepFactor)} />
      <IconButton
        icon="scan"
        label="Zoom to fit"
        title={`Zoom to fit${shortcutHint('Zoom to fit')}`}
        onClick={() => zoomToFit(session)}
      />
    </div>
  );
}
