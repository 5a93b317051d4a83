/*
 * Draws the format panel's sections for edges: line, arrows, label and floating ends. Values that
 * the selected edges share are shown as chosen, and differing ones come back from `commonValue` as
 * null and appear as mixed. Changes go through `edit` with a function that gives a patch for an
 * edge, or null to leave it alone.
 */
import { PanelSection } from '../../shared/blocks/PanelSection';
import { PanelRow } from '../../shared/controls/PanelRow';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { TextButton } from '../../shared/controls/TextButton';
import { TextSetting } from '../../shared/controls/TextSetting';
import { text } from '../../shared/recordRules';
import { type ArrowEnd, arrowEndOf, flipEdges, setArrowEnd } from '../flipEdges';
import { arrowheadOptions, commonValue, edgeLineOptions, edgeRouteOptions } from '../styleOptions';
import { StyleChoice, SwitchSetting } from './formatControls';
import type { SectionProps } from './formatEdit';

/**
 * 'mixed' is no option here, so no button is lit when the edges differ.
 */
const arrowEnds = [
  { id: 'none', label: 'None' },
  { id: 'arrow', label: 'Arrow' },
] as const;

/**
 * `key` is the end that `arrowEndOf` reads and `setArrowEnd` writes. `undoLabel` names both the
 * undo step and the buttons, as 'Start' alone would not say what starts.
 */
const arrowRows = [
  { key: 'fromEnd', label: 'Start', undoLabel: 'Arrow start' },
  { key: 'toEnd', label: 'End', undoLabel: 'Arrow end' },
] as const;

export function EdgeSections(section: SectionProps) {
  const { edges, edit } = section;
  // Null if the labels differ, and an empty text if no edge has one. The two must stay apart for
  // the check in `setLabel`.
  const label = commonValue(edges, (edge) => text(edge.label, ''));
  const setLabel = (text: string) => {
    // With labels 'a' and 'b' the field is empty, and leaving it so must not wipe them both. If
    // the edges share a label, an empty text does remove it.
    if (label !== null || text !== '') edit('Edge label', { edges: () => ({ label: text.trim() ? text : undefined }) });
  };
  // Builds the props of one switch, whose label is also that of the undo step. It is on only if
  // every edge has the flag as exactly `true`.
  const floating = (key: 'fromFloating' | 'toFloating', label: string) => ({
    label,
    checked: edges.every((edge) => edge[key] === true),
    // Off is stored as `undefined` rather than `false`.
    onChange: (on: boolean) => edit(label, { edges: () => ({ [key]: on || undefined }) }),
  });
  return (
    <>
      <PanelSection label="Line">
        <StyleChoice section={section} kind="edges" attribute="path" options={edgeLineOptions} label="Line style" />
        <StyleChoice
          section={section}
          kind="edges"
          attribute="pathfindingMethod"
          options={edgeRouteOptions}
          label="Route"
        />
      </PanelSection>
      <PanelSection label="Arrows">
        {arrowRows.map(({ key, label, undoLabel }) => (
          <PanelRow key={key} label={label}>
            <SegmentedButtons<ArrowEnd | 'mixed'>
              label={undoLabel}
              value={commonValue(edges, (edge) => arrowEndOf(edge, key)) ?? 'mixed'}
              options={arrowEnds}
              onPick={(end) => edit(undoLabel, { edges: () => (end === 'mixed' ? null : setArrowEnd(key, end)) })}
            />
          </PanelRow>
        ))}
        <StyleChoice
          section={section}
          kind="edges"
          attribute="arrow"
          options={arrowheadOptions}
          label="Arrowhead"
          tiles
        />
      </PanelSection>
      <PanelSection label="Label">
        <TextSetting
          label="Edge label"
          placeholder={label === null ? 'Mixed' : 'No label'}
          value={label ?? ''}
          onCommit={setLabel}
        />
      </PanelSection>
      <PanelSection label="Ends">
        <SwitchSetting {...floating('fromFloating', 'Floating start')} hint="Pick the nearest side as cards move" />
        <SwitchSetting {...floating('toFloating', 'Floating end')} />
        <div class="orvu-canvas-format-actions">
          <TextButton
            icon="arrow-down-up"
            label="Flip direction"
            onClick={() => edit('Flip direction', { edges: flipEdges })}
          />
        </div>
      </PanelSection>
    </>
  );
}
