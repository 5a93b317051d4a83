/*
 * Draws the format panel's sections for layer, arrangement and position. Layer buttons pass the
 * ids of the selected cards to commands, and arranging passes only the session. The number fields
 * for position and size go through `edit` instead, where `setGeometry` works out a patch for each
 * card, rounds it and applies the minimum size and a locked ratio. A card that is already where
 * the number puts it gets null and stays untouched.
 */
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { PanelSection } from '../../shared/blocks/PanelSection';
import { IconButton } from '../../shared/controls/IconButton';
import { Icon } from '../../shared/icons/Icon';
import { openMenu } from '../../shared/menu/menuState';
import { isFiniteNumber } from '../../shared/recordRules';
import { layerStepLabels, moveLayer, pinLayer } from '../commands/layers';
import type { CanvasPatch } from '../document/editCanvas';
import { lockedRatio } from '../document/readCanvas';
import { alignSelection, distributeSelection, layoutSelection, tidySelection } from '../host/runBoardOps';
import { commonValue, layoutOptions } from '../styleOptions';
import { NumberField, SwitchSetting } from './formatControls';
import type { SectionProps } from './formatEdit';

/**
 * The least width and height that typing a size can give a card; `setNodeSize` raises smaller
 * numbers to it.
 */
const minNodeSize = 20;

/**
 * Each `step` is both the argument of `moveLayer` and the key of its label in `layerStepLabels`.
 */
const layerButtons = [
  { step: 'front', icon: 'bring-to-front' },
  { step: 'forward', icon: 'chevron-up' },
  { step: 'backward', icon: 'chevron-down' },
  { step: 'back', icon: 'send-to-back' },
] as const;

/**
 * Icons are named after their guide line, which runs across the direction of movement: aligning
 * left edges uses a vertical one.
 */
const alignments = [
  { to: 'left', label: 'Align left edges', icon: 'align-start-vertical' },
  { to: 'center_x', label: 'Align horizontal centres', icon: 'align-center-vertical' },
  { to: 'right', label: 'Align right edges', icon: 'align-end-vertical' },
  { to: 'top', label: 'Align top edges', icon: 'align-start-horizontal' },
  { to: 'center_y', label: 'Align vertical centres', icon: 'align-center-horizontal' },
  { to: 'bottom', label: 'Align bottom edges', icon: 'align-end-horizontal' },
] as const;

const distributions = [
  { axis: 'x', label: 'Distribute horizontally', icon: 'align-horizontal-distribute-center' },
  { axis: 'y', label: 'Distribute vertically', icon: 'align-vertical-distribute-center' },
] as const;

/**
 * The keys are property names of a card. They are used to read the value shown as well as to write
 * the patch.
 */
const numberFields = [
  { key: 'x', label: 'X' },
  { key: 'y', label: 'Y' },
  { key: 'width', label: 'W' },
  { key: 'height', label: 'H' },
] as const;

/**
 * Derived from the list above, so that a field added there has to be handled by `setGeometry` too.
 */
type GeometryKey = (typeof numberFields)[number]['key'];

/**
 * A card counts as pinned if its `zIndex` is a finite number, and the switch is on only if that
 * holds for every selected card.
 */
export function LayerSection({ session, nodes }: SectionProps) {
  const ids = nodes.map(({ id }) => id);
  return (
    <PanelSection label="Layer">
      <div class="orvu-canvas-format-strip">
        {layerButtons.map(({ step, icon }) => (
          <IconButton
            key={step}
            icon={icon}
            label={layerStepLabels[step]}
            onClick={() => moveLayer(session, ids, step)}
          />
        ))}
      </div>
      <SwitchSetting
        label="Pin layer"
        hint="Keep above unpinned cards"
        checked={nodes.every(({ zIndex }) => isFiniteNumber(zIndex))}
        onChange={(pin) => pinLayer(session, ids, pin)}
      />
    </PanelSection>
  );
}

export function ArrangeSection({ session }: SectionProps) {
  // Entries of the auto layout menu; a layout runs only when its entry is chosen.
  const layouts = layoutOptions.map(({ algo, label, icon }) => ({
    label,
    icon,
    run: () => layoutSelection(session, algo),
  }));
  return (
    <PanelSection label="Arrange">
      <div class="orvu-canvas-format-strip">
        {alignments.map(({ to, label, icon }) => (
          <IconButton key={to} icon={icon} label={label} onClick={() => alignSelection(session, to)} />
        ))}
      </div>
      <div class="orvu-canvas-format-strip">
        {distributions.map(({ axis, label, icon }) => (
          <IconButton key={axis} icon={icon} label={label} onClick={() => distributeSelection(session, axis)} />
        ))}
        <IconButton icon="layout-grid" label="Tidy up" onClick={() => tidySelection(session)} />
        <button
          type="button"
          class="orvu-btn mod-ghost mod-sm"
          title="Auto layout"
          aria-label="Auto layout"
          aria-haspopup="menu"
          onClick={(event) => openMenu(event.currentTarget, layouts, { align: 'end' })}
        >
          <Icon name="network" size={14} />
          <Icon name="chevron-down" size={14} />
        </button>
      </div>
    </PanelSection>
  );
}

/** One side of a card; the other follows a locked ratio. */
function setNodeSize(node: CanvasNodeRecord, side: 'width' | 'height', wanted: number): CanvasPatch<CanvasNodeRecord> {
  // Applies the minimum before rounding, so each side ends up a whole number of at least 20.
  const fitted = (length: number) => Math.round(Math.max(minNodeSize, length));
  // The typed side is raised to the minimum before the other is derived from it, so zero or a
  // negative number cannot lead to a negative partner.
  const length = Math.max(minNodeSize, wanted);
  const ratio = lockedRatio(node);
  if (ratio === undefined) return { [side]: fitted(length) };
  // The ratio is width divided by height. At ratio 2, a width of 300 gives a height of 150, and a
  // height of 100 gives a width of 200. Both are fitted again below: a width of 30 gives a height
  // of 15, which is raised to 20, so the minimum wins over the ratio.
  const [width, height] = side === 'width' ? [length, length / ratio] : [length * ratio, length];
  return { width: fitted(width), height: fitted(height) };
}

/**
 * Positions are only rounded and may be negative; sizes go through `setNodeSize`, which may change
 * both sides.
 */
function setGeometry(node: CanvasNodeRecord, key: GeometryKey, value: number): CanvasPatch<CanvasNodeRecord> | null {
  const patch = key === 'x' || key === 'y' ? { [key]: Math.round(value) } : setNodeSize(node, key, value);
  // Compares with the rounded current values, because those are what the field shows: a card at x
  // 10.4 does not move when 10 is entered. One differing side is enough to keep the whole patch.
  return Object.entries(patch).some(([name, next]) => next !== Math.round(Reflect.get(node, name))) ? patch : null;
}

function lockRatio({ width, height }: CanvasNodeRecord): CanvasPatch<CanvasNodeRecord> | null {
  // A height of zero would make the ratio infinite, so such a card gets null and stays unlocked.
  // Four decimals are kept: 400 by 300 gives 1.3333.
  return height > 0 && isFiniteNumber(width) ? { ratio: Number((width / height).toFixed(4)) } : null;
}

/**
 * A number is applied to each selected card by itself, so entering an X puts them all at that X.
 * The lock shows as on only if every card has a ratio.
 */
export function PositionSection({ nodes, edit }: SectionProps) {
  // Locking computes a ratio from each card's own size, so cards of different shapes keep their
  // shapes. Unlocking drops the ratio and leaves the size alone.
  const setLock = (on: boolean) =>
    on ? edit('Lock ratio', { nodes: lockRatio }) : edit('Unlock ratio', { nodes: () => ({ ratio: undefined }) });
  return (
    <PanelSection label="Position">
      <div class="orvu-canvas-format-numbers">
        {numberFields.map(({ key, label }) => (
          <NumberField
            key={key}
            label={label}
            value={commonValue(nodes, (node) => (isFiniteNumber(node[key]) ? Math.round(node[key]) : null))}
            onCommit={(value) =>
              edit(key === 'x' || key === 'y' ? 'Move' : 'Resize', { nodes: (node) => setGeometry(node, key, value) })
            }
          />
        ))}
      </div>
      <SwitchSetting
        label="Lock ratio"
        checked={nodes.every((node) => lockedRatio(node) !== undefined)}
        onChange={setLock}
      />
    </PanelSection>
  );
}
