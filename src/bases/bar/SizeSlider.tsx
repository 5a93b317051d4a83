import { useState } from 'preact/hooks';
import { rangeFillStyle } from '../../shared/controls/RangeSetting';
import { defaultTileWidth } from '../kinds/GalleryKind';
import { BaseSettingRow } from './BaseSettingRow';

/** Pixels. `fallback` is what a view without a size of its own is drawn with. */
export interface SizeRange {
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly fallback: number;
}

export const cardSizeRange: SizeRange = { min: 140, max: 400, step: 20, fallback: 200 };
export const tileSizeRange: SizeRange = { ...cardSizeRange, fallback: defaultTileWidth };
export const boardColumnWidthRange: SizeRange = { min: 200, max: 480, step: 20, fallback: 260 };

interface SizeSliderProps {
  readonly label: string;
  readonly value: number | null;
  readonly range: SizeRange;
  readonly disabled: boolean;
  readonly onCommit: (pixels: number) => void;
}

/** A slider that hands over its size when it is let go. */
export function SizeSlider({ label, value, range: { fallback, ...range }, disabled, onCommit }: SizeSliderProps) {
  const [dragged, setDragged] = useState<number | null>(null);
  const shown = dragged ?? value ?? fallback;
  const release = (pixels: number) => {
    if (pixels !== value) onCommit(pixels);
    setDragged(null);
  };
  return (
    <BaseSettingRow label={label}>
      <input
        type="range"
        class="orvu-range"
        aria-label={label}
        {...range}
        value={shown}
        disabled={disabled}
        style={rangeFillStyle(shown, range.min, range.max)}
        onInput={({ currentTarget }) => setDragged(currentTarget.valueAsNumber)}
        onChange={({ currentTarget }) => release(currentTarget.valueAsNumber)}
        // Let go where it began, a slider tells of no change.
        onPointerUp={() => !disabled && value === null && shown === fallback && release(fallback)}
      />
      <span class="orvu-set-value">{`${shown}px`}</span>
    </BaseSettingRow>
  );
}
