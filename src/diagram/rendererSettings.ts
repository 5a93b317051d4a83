import { coloursOf, type DiagramTheme, normaliseColour, themePalette } from './palette';

/** How many branches, slices and periods the renderer tells apart by colour. */
const series = 20;

/** What the renderer is told besides the diagram itself, whose own settings can't loosen it. */
export function rendererSettings(theme: DiagramTheme) {
  const palette = themePalette(theme);
  const { primaryTextColor: ink, background: paper } = palette;
  const strong = chartColours(theme);
  const tints = strong.map((colour) => normaliseColour(`color-mix(in oklab, ${colour} 45%, ${paper})`));
  return {
    startOnLoad: false,
    securityLevel: 'strict',
    theme: 'base',
    fontFamily: '"Inter Variable", sans-serif',
    deterministicIds: true,
    suppressErrorRendering: true,
    // Plain colours: exports stand alone, and older web views can't compute any from others.
    output: { cssVariables: false },
    // Without a page around it a plan would be as wide as a desk, and too small to read in a note.
    gantt: { useWidth: 760 },
    themeVariables: {
      ...palette,
      fontSize: '14px',
      darkMode: theme === 'dark',
      // What the renderer chooses by itself is black on black, or cream on white.
      cScale: tints,
      cScaleInv: tints,
      cScaleLabel: tints.map(() => ink),
      git: tints,
      gitBranchLabel: tints.map(() => ink),
      seriesColorArray: tints,
      plotColorArray: strong,
      pieOpacity: 1,
      pieStrokeColor: paper,
      pieOuterStrokeColor: 'transparent',
      sequenceNumberColor: paper,
      altSectionBkgColor: paper,
      gridColor: palette.primaryBorderColor,
      ...coloursOf(theme, { critBkgColor: '--orvu-danger-subtle', critBorderColor: '--orvu-danger-text' }),
      // Drawings are kept for years, and today is another day tomorrow. A chart can still style the line itself.
      todayLineColor: 'transparent',
    },
  } as const;
}

function chartColours(theme: DiagramTheme): readonly string[] {
  const tokens = Array.from({ length: series }, (_, index) => [`${index}`, `--orvu-chart-${(index % 8) + 1}`]);
  return Object.values(coloursOf(theme, Object.fromEntries(tokens)));
}
