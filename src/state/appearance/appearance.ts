import type { BackgroundStop } from '../settings/compoundPreferences';
import type { Preferences } from '../settings/preferenceTable';

/** What the style sheets read of the settings. */
export interface AppearancePayload {
  /** For the root element; null takes the attribute away. */
  readonly attrs: Readonly<Record<string, string | null>>;
  /** Custom properties. */
  readonly props: Readonly<Record<string, string>>;
}

/** What the settings mean for the page's look. */
export function appearanceDom(settings: Preferences): AppearancePayload {
  const [stop1, stop2, stop3] = stopColours(settings);
  const hasBackground = settings.backgroundMode !== 'none';
  return {
    attrs: {
      'data-theme': settings.theme === 'system' ? null : settings.theme,
      'data-motion': settings.motion === 'system' ? null : settings.motion,
      'data-shell': settings.shellStyle,
      'data-islands': settings.islandStyle,
      'data-statusbar': settings.statusBar,
      // No window material of the phone shines through.
      'data-translucent': null,
      'data-orvu-chart-palette': settings.chartPalette === 'fixed' ? 'fixed' : null,
    },
    props: {
      '--orvu-accent-h': String(settings.accentHue),
      '--orvu-ui-zoom': String(settings.uiZoom),
      '--orvu-prose-zoom': String(settings.proseZoom),
      '--orvu-font-prose': `var(--orvu-font-prose-${settings.proseFamily})`,
      '--orvu-bg-stop-1': stop1,
      '--orvu-bg-stop-2': stop2,
      '--orvu-bg-stop-3': stop3,
      '--orvu-bg-angle': String(settings.backgroundAngle),
      '--orvu-bg-opacity': hasBackground ? fourDecimals(settings.backgroundOpacity) : '0',
      '--orvu-bg-grain': hasBackground ? fourDecimals(settings.backgroundGrain) : '0',
      '--orvu-bg-alpha': '1',
      '--orvu-chrome-alpha': '1',
      '--orvu-base-col-max': `${settings.basesColumnMax}px`,
    },
  };
}

/** Always three: the last colour fills the places of missing ones. */
function stopColours({ backgroundMode, backgroundStops }: Preferences): [string, string, string] {
  const [first = 'transparent', second = first, third = second] =
    backgroundMode === 'none' ? [] : backgroundStops.map(stopColour);
  return backgroundMode === 'tint' ? [first, first, first] : [first, second, third];
}

function stopColour({ h, s, l }: BackgroundStop): string {
  return `oklch(${l.toFixed(3)} ${s.toFixed(4)} ${Math.round(h)})`;
}

function fourDecimals(value: number): string {
  return String(Number(value.toFixed(4)));
}
