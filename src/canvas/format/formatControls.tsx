/*
 * Holds the controls that the sections of the format panel share: a number field, a labelled
 * switch, a choice of style attribute, and the colour section with its swatches. They show the
 * common value of the selection and keep "the items differ" (null) apart from "not set" (an empty
 * text). `NumberField` and `SwitchSetting` only report a value to their caller, while
 * `StyleChoice` and `ColourSection` build the patch and call `edit` themselves. A drag in the
 * custom colour picker sends many edits under one coalesce key, until `endCoalesce` closes the
 * step.
 */
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { PanelSection } from '../../shared/blocks/PanelSection';
import { PanelRow } from '../../shared/controls/PanelRow';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { SwitchRow } from '../../shared/controls/SwitchRow';
import { Tile, TileGrid } from '../../shared/controls/Tile';
import { useFieldValue } from '../../shared/controls/useFieldValue';
import { Icon } from '../../shared/icons/Icon';
import { text } from '../../shared/recordRules';
import { colorAttrs } from '../boardColours';
import { styleAttributesPatch } from '../document/editCanvas';
import { parseCanvasColor, type StyleKey, styleAttr } from '../document/readCanvas';
import { colourPresets, commonValue, type StyleOption } from '../styleOptions';
import type { SectionProps } from './formatEdit';

interface NumberFieldProps {
  readonly label: string;
  /** Null: the items differ. */
  readonly value: number | null;
  /**
   * Called only with a finite number whose text differs from the one shown; it is not rounded or
   * limited here.
   */
  readonly onCommit: (value: number) => void;
}

/** Hands over its number when it is left; what is no number goes back to the value. */
export function NumberField({ label, value, onCommit }: NumberFieldProps) {
  // Null leaves the field empty, which lets the placeholder 'Mixed' show.
  const shown = value === null ? '' : String(Math.round(value));
  const commit = (input: HTMLInputElement) => {
    const text = input.value.trim();
    // The field is reset before anything is handed over, so refused input never stays in it. An
    // accepted number appears once it comes back as `value`.
    input.value = shown;
    // The comparison is with the rounded text: a value of 12.4 shows as 12, and leaving the field
    // untouched must not set it to 12. Blank text is ruled out first because `Number('')` is 0;
    // 'abc' gives NaN and is dropped.
    if (text !== '' && text !== shown && Number.isFinite(Number(text))) onCommit(Number(text));
  };
  return (
    <label class="orvu-canvas-number">
      <span>{label}</span>
      <input
        ref={useFieldValue(shown)}
        type="text"
        inputMode="numeric"
        class="orvu-input mod-sm"
        placeholder="Mixed"
        onBlur={(event) => commit(event.currentTarget)}
        onKeyDown={({ key, currentTarget }) => {
          // Must come before the blur: `commit` then finds the text equal to `shown` and hands
          // over nothing. Enter blurs too, so that every commit takes the one path through
          // `onBlur`.
          if (key === 'Escape') currentTarget.value = shown;
          if (key === 'Escape' || key === 'Enter') currentTarget.blur();
        }}
      />
    </label>
  );
}

interface SwitchSettingProps {
  readonly label: string;
  readonly hint?: string;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
}

/**
 * The label is given twice, to the row and to the switch inside it.
 */
export function SwitchSetting({ label, hint, checked, onChange }: SwitchSettingProps) {
  return (
    <PanelRow label={label} hint={hint}>
      <SwitchRow label={label} checked={checked} onChange={onChange} />
    </PanelRow>
  );
}

interface StyleChoiceProps {
  readonly section: SectionProps;
  /**
   * Picks the list of records to read from the section, and the key under which the patch is
   * handed to `edit`.
   */
  readonly kind: 'nodes' | 'edges';
  readonly attribute: StyleKey;
  readonly options: readonly StyleOption[];
  /** Also that of the undo step. */
  readonly label: string;
  /**
   * Shows the options as a grid of icon tiles instead of a row of buttons.
   */
  readonly tiles?: boolean;
}

/**
 * The one field that is needed here, so that the same code serves both cards and edges.
 */
type Styled = Pick<CanvasNodeRecord, 'styleAttributes'>;

/** One style attribute of the selected cards or edges. Nothing is chosen where they differ. */
export function StyleChoice({ section, kind, attribute, options, label, tiles = false }: StyleChoiceProps) {
  // A missing attribute counts as an empty text. Items that all lack it thus agree on the option
  // without a value, and null is left to mean that they differ.
  const current = commonValue<Styled, string>(section[kind], (item) => styleAttr(item, attribute) ?? '');
  const choices = options.map(({ value = '', panelLabel, icon = '' }) => ({ id: value, label: panelLabel, icon }));
  const pick = (value: string) =>
    section.edit(label, { [kind]: (item: Styled) => styleAttributesPatch(item, { [attribute]: value }) });
  if (!tiles) return <SegmentedButtons label={label} value={current ?? 'mixed'} options={choices} onPick={pick} />;
  return (
    <TileGrid class="orvu-canvas-format-tiles">
      {choices.map(({ id, label, icon }) => (
        <Tile key={id} icon={icon} label={label} selected={id === current} onPick={() => pick(id)} />
      ))}
    </TileGrid>
  );
}

/** What a colour input can take: six hex digits. */
function colourInputValue(hex: string | null): string {
  // A colour input needs some colour, so a neutral grey stands in when no custom one is set.
  if (hex === null) return '#808080';
  // Alpha digits are cut off, as in '#11223344' to '#112233'. Short forms keep three digits and
  // double each: '#f80c' is cut to '#f80' and becomes '#ff8800'.
  return hex.length > 5 ? hex.slice(0, 7) : hex.slice(0, 4).replace(/\w/g, '$&$&');
}

interface ColourSwatchesProps {
  /** "": no colour. Null: the items differ. */
  readonly value: string | null;
  readonly onPick: (colour: string) => void;
  /** For every colour that the custom picker passes. */
  readonly onCustom: (colour: string) => void;
  /**
   * Called when the picker's choice is final, to end the run of `onCustom` calls.
   */
  readonly onCustomEnd: () => void;
}

function ColourSwatches({ value, onPick, onCustom, onCustomEnd }: ColourSwatchesProps) {
  // Only a colour that parses to a hex value belongs to the custom swatch; for others it shows the
  // palette icon. The empty object is there because `in` throws on null and undefined.
  const hex = 'hex' in (parseCanvasColor(value) ?? {}) ? value : null;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own
    <div class="orvu-swatches" role="group" aria-label="Colour">
      {[{ value: '', label: 'No colour' }, ...colourPresets].map(({ value: colour, label }) => (
        <button
          key={colour}
          type="button"
          class="orvu-swatch"
          title={label}
          aria-label={label}
          aria-pressed={colour === value}
          {...colorAttrs(colour)}
          onClick={() => onPick(colour)}
        />
      ))}
      <label class="orvu-swatch" title={hex ? `Custom colour ${hex}` : 'Custom colour'} {...colorAttrs(hex)}>
        {hex === null && <Icon name="palette" />}
        <input
          type="color"
          aria-label="Custom colour"
          value={colourInputValue(hex)}
          onInput={(event) => onCustom(event.currentTarget.value)}
          onChange={onCustomEnd}
        />
      </label>
    </div>
  );
}

export function ColourSection({ session, nodes, edges, strokes, edit }: SectionProps) {
  const items = [...nodes, ...edges, ...strokes];
  // Swatches call this without a key, so each press is a step of its own. The custom picker passes
  // a key made of the selected ids, which joins the colours of one drag but not those of another
  // selection.
  const setSelectionColour = (color: string, coalesce?: string) => {
    // For cards and edges "no colour" becomes `undefined`, whereas strokes below are given the
    // empty text itself.
    const orRemoved = () => ({ color: color || undefined });
    edit('Colour', { nodes: orRemoved, edges: orRemoved, strokes: () => ({ color }) }, coalesce);
  };
  return (
    <PanelSection label="Colour">
      <ColourSwatches
        value={commonValue(items, ({ color }) => text(color, ''))}
        onPick={setSelectionColour}
        onCustom={(colour) => setSelectionColour(colour, `colour:${items.map(({ id }) => id).join()}`)}
        onCustomEnd={() => session.store.endCoalesce()}
      />
    </PanelSection>
  );
}
