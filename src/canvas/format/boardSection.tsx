/*
 * Supplies two sections of the format panel: one edits the canvas settings and starts commands for
 * the open board, the other opens the agent prompt and credits whoever added the selected cards.
 * Controls read the current settings and send back a patch holding just the field that changed.
 * The credit is worked out from the nodes on every render, and nothing here keeps state of its
 * own.
 */
import type { CanvasNodeRecord, ItemProvenance } from '../../bridge/records/boards';
import { PanelSection } from '../../shared/blocks/PanelSection';
import { PanelRow } from '../../shared/controls/PanelRow';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { TextButton } from '../../shared/controls/TextButton';
import { formatTimeAgo } from '../../shared/dates/clockTexts';
import { isFiniteNumber, text } from '../../shared/recordRules';
import { openAsk } from '../agent/askAgent';
import { canvasSettings, patchCanvasSettings } from '../boardSettings';
import { startPresentation } from '../commands/presentation';
import { zoomToFit } from '../commands/zoom';
import { SwitchSetting } from './formatControls';
import type { SectionProps } from './formatEdit';

const grids = [
  { id: 'dots', label: 'Dots' },
  { id: 'none', label: 'None' },
] as const;

const penModes = [
  { id: 'auto', label: 'Auto' },
  { id: 'on', label: 'On' },
  { id: 'off', label: 'Off' },
] as const;

/**
 * Each key both reads the setting and names the field to patch, so it must match a boolean setting
 * exactly.
 */
const switches = [
  { key: 'snapGrid', label: 'Snap to grid' },
  { key: 'snapObjects', label: 'Snap to objects' },
  { key: 'minimap', label: 'Minimap' },
] as const;

/** The settings of all boards. */
export function CanvasSection({ session }: SectionProps) {
  const settings = canvasSettings.value;
  // Grid, switches and pen mode write to the shared settings, while the two buttons at the end act
  // on this session's board alone.
  return (
    <PanelSection label="Canvas">
      <PanelRow label="Grid">
        <SegmentedButtons
          label="Grid"
          value={settings.grid}
          options={grids}
          onPick={(grid) => patchCanvasSettings({ grid })}
        />
      </PanelRow>
      {switches.map(({ key, label }) => (
        <SwitchSetting
          key={key}
          label={label}
          checked={settings[key]}
          onChange={(on) => patchCanvasSettings({ [key]: on })}
        />
      ))}
      <PanelRow label="Pen mode" hint="Auto turns on at the first stylus stroke">
        <SegmentedButtons
          label="Pen mode"
          value={settings.penMode}
          options={penModes}
          onPick={(penMode) => patchCanvasSettings({ penMode })}
        />
      </PanelRow>
      <div class="orvu-canvas-format-actions">
        <TextButton icon="scan" label="Zoom to fit" onClick={() => zoomToFit(session)} />
        <TextButton icon="presentation" label="Start presentation" onClick={() => startPresentation(session)} />
      </div>
    </PanelSection>
  );
}

/** `at` is 0 where the file doesn't tell. */
function latestAuthor(nodes: readonly CanvasNodeRecord[]): ItemProvenance | undefined {
  // Nodes without an author name drop out before sorting, so a nameless but newer one cannot hide
  // a named one. With times 0, 50 and 20 the one at 50 wins, and equal times keep the order of the
  // nodes. Sorting works on the new array, so the caller's list stays as it was. The result is
  // undefined when no name is left.
  return nodes
    .map(({ orvu }) => ({ by: text(orvu?.by, ''), at: isFiniteNumber(orvu?.at) ? orvu.at : 0 }))
    .filter(({ by }) => by !== '')
    .sort((a, b) => b.at - a.at)[0];
}

export function AgentSection({ session, nodes }: SectionProps) {
  // Selected edges and strokes play no part in this. An author whose time is 0 is still named
  // below, just without the time.
  const author = latestAuthor(nodes);
  return (
    <PanelSection label="Agent">
      <TextButton icon="message-square-plus" label="Ask agent…" onClick={() => openAsk(session)} />
      {author && (
        <p class="orvu-canvas-format-note">
          Added by {author.by}
          {author.at > 0 && ` · ${formatTimeAgo(author.at)}`}
        </p>
      )}
    </PanelSection>
  );
}
