/*
 * Paints the ink of a board as SVG paths in two layers, highlighter and then pen, with the draft
 * stroke, the lasso and the selection box beside them. Saved strokes come from the document, lose
 * the collapsed ones and those outside the cull area, and are then split by tool. Document,
 * camera, selection and theme are signals read while rendering, so a change to one of them reaches
 * the picture without props. A separate subscription writes the chosen ink tool back to the
 * settings.
 */
import { computed } from '@preact/signals';
import { useLayoutEffect, useMemo } from 'preact/hooks';
import type { InkStroke } from '../../bridge/records/boards';
import { stableList } from '../../shared/sameItems';
import { effectiveTheme } from '../../state/appearance/effectiveTheme';
import { resizeCorners, resizeHandlePosition } from '../board/BoardHandles';
import { boxStyle, presentIf } from '../board/boxStyle';
import { colorAttrs } from '../boardColours';
import { canvasSettings, patchCanvasSettings } from '../boardSettings';
import { placedStrokes } from '../document/readCanvas';
import { boundsOf } from '../geometry/rects';
import { meetsCull } from '../scene/boardScene';
import type { BoardSession, BoardTool } from '../session';
import { DraftStroke, Lasso } from './DraftStroke';
import { outlineOfStroke, strokeBounds } from './strokes';

/** The box around selected ink, with the corners by which it is scaled. */
function InkSelectionBox({ session }: { readonly session: BoardSession }) {
  const selected = session.store.selection.value.strokes;
  const gesture = session.gesture.value;
  // Drawing and lassoing hide the box even when ink is still selected.
  if (selected.size === 0 || gesture === 'draw' || gesture === 'lasso') return null;
  // Selected ids that the document no longer holds drop out here, so the box fits what is left of
  // the selection.
  const strokes = placedStrokes(session.store.doc.value).filter(({ id }) => selected.has(id));
  const box = boundsOf(strokes.map(strokeBounds));
  if (!box) return null;
  // A move keeps the frame but drops the handles, and a read-only board offers none at all.
  const corners = session.readOnly.value || gesture === 'move' ? [] : resizeCorners;
  return (
    <div class="orvu-canvas-ink-ui" aria-hidden="true">
      <div class="orvu-canvas-selection-box" style={boxStyle(box)} />
      {corners.map((corner) => (
        <div
          key={corner}
          class="orvu-canvas-handle"
          data-canvas-handle={`ink-${corner}`}
          data-corner={corner}
          style={resizeHandlePosition(box, corner)}
        />
      ))}
    </div>
  );
}

/** Below this zoom, strokes are outlined with less detail. */
const detailZoom = 0.5;

interface StrokePathProps {
  readonly stroke: InkStroke;
  /** Whether less detail will do. */
  readonly lod: boolean;
  readonly selected: boolean;
}

/** A stroke of the file. */
function StrokePath({ stroke, lod, selected }: StrokePathProps) {
  // The style is split off because opacity has to be merged into it; the other colour attributes
  // are spread on the path as they are.
  const { style, ...colour } = colorAttrs(stroke.color);
  // Out of range values are clamped, so 1.4 paints as 1. Without a number the inline opacity stays
  // unset and the stylesheet decides.
  const opacity = typeof stroke.opacity === 'number' ? Math.min(1, Math.max(0, stroke.opacity)) : undefined;
  return (
    <path
      class="orvu-canvas-stroke"
      data-tool={stroke.tool === 'highlighter' ? 'highlighter' : 'pen'}
      data-canvas-stroke={stroke.id}
      data-selected={presentIf(selected)}
      {...colour}
      style={{ ...style, opacity }}
      transform={`translate(${stroke.x} ${stroke.y})`}
      d={outlineOfStroke(stroke, lod).d}
    />
  );
}

/**
 * Both scene signals are read here so that the list built on this function depends on them and on
 * the document.
 */
function visibleStrokes({ store, scene }: BoardSession): readonly InkStroke[] {
  const cull = scene.cull.value;
  const hidden = scene.collapse.value.strokes;
  return placedStrokes(store.doc.value).filter(
    (stroke) => !hidden.has(stroke.id) && meetsCull(cull, strokeBounds(stroke)),
  );
}

/** The ink palette, and a pen that draws without a tool, follow the ink tool that was chosen last. */
function rememberInkTool(tool: BoardTool): void {
  const { inkTool } = canvasSettings.peek();
  // Other tools leave the remembered one alone, and choosing the same ink tool again writes
  // nothing.
  if ((tool === 'pen' || tool === 'highlighter') && inkTool.tool !== tool) {
    patchCanvasSettings({ inkTool: { ...inkTool, tool } });
  }
}

/** The ink of a board: highlighter below pen. */
export function CanvasInk({ session }: { readonly session: BoardSession }) {
  // Made once for each session, since new signals on every render would lose their cached values.
  // The zoom is reduced to a yes or no: going from 0.8 to 0.6 changes nothing, going on to 0.4
  // switches every path to less detail, and exactly 0.5 still counts as near.
  const { strokes, isFar } = useMemo(
    () => ({
      strokes: stableList(() => visibleStrokes(session)),
      isFar: computed(() => session.camera.view.value.zoom < detailZoom),
    }),
    [session],
  );
  // Subscribing also calls the function at once with the current tool. The unsubscribe function it
  // returns serves as the effect's cleanup.
  useLayoutEffect(() => session.tool.subscribe(rememberInkTool), [session]);

  const selected = session.store.selection.value.strokes;
  // A stroke whose tool is missing or unknown lands in the pen layer, which agrees with the
  // `data-tool` that its path gets.
  const paths = (ofHighlighter: boolean) =>
    strokes.value
      .filter(({ tool }) => (tool === 'highlighter') === ofHighlighter)
      .map((stroke) => (
        <StrokePath key={stroke.id} stroke={stroke} lod={isFar.value} selected={selected.has(stroke.id)} />
      ));
  // Multiply darkens what lies below and so suits a light board; screen lightens it and suits a
  // dark one.
  const blend = effectiveTheme.value === 'dark' ? 'screen' : 'multiply';
  return (
    <>
      <svg class="orvu-canvas-ink" data-layer="highlighter" data-blend={blend} aria-hidden="true">
        {paths(true)}
        <DraftStroke session={session} layer="highlighter" />
      </svg>
      <svg class="orvu-canvas-ink" data-layer="pen" aria-hidden="true">
        {paths(false)}
        <DraftStroke session={session} layer="pen" />
        <Lasso session={session} />
      </svg>
      <InkSelectionBox session={session} />
    </>
  );
}
