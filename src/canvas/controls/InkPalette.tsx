/*
 * Shows colour and size buttons for ink while a drawing tool is active or strokes are selected, on
 * a board that can be edited. A choice is saved in the canvas settings and also applied to the
 * selection. The pressed buttons reflect the saved settings, not the colour or size of the
 * selected strokes.
 */
import { inkSizes } from '../../state/stateLimits';
import { colorAttrs } from '../boardColours';
import { type CanvasSettings, canvasSettings, patchCanvasSettings } from '../boardSettings';
import { editSelection } from '../selectedItems';
import type { BoardSession } from '../session';
import { colourPresets } from '../styleOptions';

const inkPaletteColours = [{ value: '', label: 'Default' }, ...colourPresets];

/**
 * Titles and labels are looked up here by size, so a size added to `inkSizes` needs a name too.
 */
const inkSizeNames = { 2: 'Small', 4: 'Medium', 8: 'Large', 14: 'Extra large' } as const;

/** Colour and size, of the next stroke and of the selected ones. */
export function InkPalette({ session }: { readonly session: BoardSession }) {
  const tool = session.tool.value;
  const isWanted = tool === 'pen' || tool === 'highlighter' || session.store.selection.value.strokes.size > 0;
  if (!isWanted || session.readOnly.value) return null;
  const { inkTool } = canvasSettings.value;
  // A custom hex colour gets a button of its own at the end, so that the current colour can still
  // be shown as pressed.
  const own = inkTool.color.startsWith('#') ? [{ value: inkTool.color, label: inkTool.color }] : [];
  const choose = (label: string, patch: Partial<CanvasSettings['inkTool']>) => {
    // The patch is merged into the latest settings, so choosing a colour keeps the size and the
    // other way round.
    patchCanvasSettings({ inkTool: { ...canvasSettings.peek().inkTool, ...patch } });
    editSelection(session, label, { strokes: () => patch });
  };
  return (
    <div class="orvu-canvas-ink-palette" role="toolbar" aria-label="Ink" data-canvas-chrome="">
      {[...inkPaletteColours, ...own].map(({ value, label }) => (
        <button
          key={value}
          type="button"
          class="orvu-canvas-ink-colour"
          title={label}
          aria-label={`Ink colour: ${label}`}
          aria-pressed={value === inkTool.color}
          {...colorAttrs(value)}
          onClick={() => choose('Recolour ink', { color: value })}
        />
      ))}
      <span class="orvu-canvas-sep" />
      {inkSizes.map((size) => (
        <button
          key={size}
          type="button"
          class="orvu-canvas-ink-size"
          title={inkSizeNames[size]}
          aria-label={`Ink size: ${inkSizeNames[size]}`}
          aria-pressed={size === inkTool.size}
          onClick={() => choose('Resize ink', { size })}
        >
          <span data-size={size} />
        </button>
      ))}
    </div>
  );
}
