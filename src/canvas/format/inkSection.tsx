/*
 * Draws the format panel's section for ink strokes: size, tool, highlighter opacity, and buttons
 * that convert, transcribe or snap the strokes. Size, tool and opacity are changed by patches
 * through `edit`, while the buttons call commands with the session and the stroke ids. The opacity
 * slider sends an edit for each movement, and these join into one undo step until its change event
 * ends the run.
 */
import { PanelSection } from '../../shared/blocks/PanelSection';
import { PanelRow } from '../../shared/controls/PanelRow';
import { RangeSetting } from '../../shared/controls/RangeSetting';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { TextButton } from '../../shared/controls/TextButton';
import { isFiniteNumber } from '../../shared/recordRules';
import { inkSizes } from '../../state/stateLimits';
import { transcribeInk } from '../agent/askAgent';
import { defaultHighlighterOpacity } from '../ink/drawingFile';
import { convertInkToImage, snapStrokeToShape } from '../ink/inkCommands';
import { inkStyle } from '../ink/strokes';
import { commonValue } from '../styleOptions';
import type { SectionProps } from './formatEdit';

/**
 * Has to cover every size in `inkSizes`, since `InkSection` looks up each button's label here.
 */
const sizeLabels = { 2: 'S', 4: 'M', 8: 'L', 14: 'XL' } as const;

const inkTools = [
  { id: 'pen', label: 'Pen' },
  { id: 'highlighter', label: 'Highlighter' },
] as const;

function OpacityRow({ session, strokes, edit }: SectionProps) {
  // A stroke without a finite opacity counts as having the default, so it agrees with one that
  // stores that number.
  const value = commonValue(strokes, ({ opacity }) => (isFiniteNumber(opacity) ? opacity : defaultHighlighterOpacity));
  const setOpacity = (value: number) => {
    // Sums of decimal steps can be slightly off, as 0.1 + 0.2 gives 0.30000000000000004, so the
    // default is matched with a tolerance. It is stored as `undefined`.
    const opacity = Math.abs(value - defaultHighlighterOpacity) < 1e-9 ? undefined : value;
    // The ids in the key keep a drag on other strokes from joining this undo step.
    edit('Highlighter opacity', { strokes: () => ({ opacity }) }, `opacity:${strokes.map(({ id }) => id).join()}`);
  };
  // The change event bubbles up from the slider when it is let go. Without this handler, a second
  // drag on the same strokes would join the first one's undo step.
  return (
    <div onChange={() => session.store.endCoalesce()}>
      <PanelRow label="Opacity">
        <RangeSetting
          label="Highlighter opacity"
          value={value ?? defaultHighlighterOpacity}
          min={0.1}
          max={1}
          step={0.05}
          format={(opacity) => `${Math.round(opacity * 100)}%`}
          onInput={setOpacity}
        />
      </PanelRow>
    </div>
  );
}

/**
 * Button ids are texts, so sizes are turned into text and back: 8 is shown as '8' and stored as 8.
 * If the sizes differ, `String(null)` gives 'null', which matches no button.
 */
export function InkSection(section: SectionProps) {
  const { session, strokes, edit } = section;
  const ids = strokes.map(({ id }) => id);
  // Null if the strokes differ in tool, so the opacity row appears only when all of them are
  // highlighters.
  const tool = commonValue(strokes, ({ tool }) => tool);
  // The command takes a single stroke, so each id gets its own call.
  const snap = () => {
    for (const id of ids) snapStrokeToShape(session, id);
  };
  return (
    <PanelSection label="Ink">
      <PanelRow label="Size">
        <SegmentedButtons
          label="Stroke size"
          value={String(commonValue(strokes, (stroke) => inkStyle(stroke).size))}
          options={inkSizes.map((size) => ({ id: String(size), label: sizeLabels[size] }))}
          onPick={(size) => edit('Stroke size', { strokes: () => ({ size: Number(size) }) })}
        />
      </PanelRow>
      <PanelRow label="Tool">
        <SegmentedButtons
          label="Ink tool"
          value={tool ?? 'mixed'}
          options={inkTools}
          onPick={(tool) => edit('Ink tool', { strokes: () => (tool === 'mixed' ? null : { tool }) })}
        />
      </PanelRow>
      {tool === 'highlighter' && <OpacityRow {...section} />}
      <div class="orvu-canvas-format-actions">
        <TextButton icon="image" label="Convert to image card" onClick={() => convertInkToImage(session, ids)} />
        <TextButton icon="sparkles" label="Transcribe with agent" onClick={() => void transcribeInk(session, ids)} />
        <TextButton icon="square" label="Snap to shape" onClick={snap} />
      </div>
    </PanelSection>
  );
}
