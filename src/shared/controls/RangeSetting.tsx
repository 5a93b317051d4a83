interface RangeSettingProps {
  readonly value: number;
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly label: string;
  readonly format: (value: number) => string;
  readonly onInput: (value: number) => void;
}

/** The style that fills the track of a slider up to its value. */
export function rangeFillStyle(value: number, min: number, max: number): { '--orvu-range-fill': string } {
  const share = max === min ? 0 : Math.min(1, Math.max(0, (value - min) / (max - min)));
  return { '--orvu-range-fill': String(Number(share.toFixed(4))) };
}

/** A slider with its value in words behind it. */
export function RangeSetting({ value, min, max, step, label, format, onInput }: RangeSettingProps) {
  return (
    <>
      <input
        type="range"
        class="orvu-range"
        aria-label={label}
        min={min}
        max={max}
        step={step}
        value={value}
        style={rangeFillStyle(value, min, max)}
        onInput={(event) => onInput(event.currentTarget.valueAsNumber)}
      />
      <span class="orvu-set-value">{format(value)}</span>
    </>
  );
}
