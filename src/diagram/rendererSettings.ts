import { type DiagramTheme, themePalette } from './themePalette';

/** How many branches and periods the renderer colours by themselves. */
const sections = 12;

/** What the renderer is told besides the diagram itself, whose own settings can't loosen it. */
export function rendererSettings(theme: DiagramTheme) {
  const palette = themePalette(theme);
  return {
    startOnLoad: false,
    securityLevel: 'strict',
    theme: 'base',
    fontFamily: '"Inter Variable", sans-serif',
    deterministicIds: true,
    suppressErrorRendering: true,
    // Plain colours: exports stand alone, and older web views can't compute any from others.
    output: { cssVariables: false },
    themeVariables: {
      ...palette,
      fontSize: '14px',
      darkMode: theme === 'dark',
      // For branches, periods and bars the renderer's own colours are black on black, or cream on white.
      cScale: Array(sections).fill(palette.lineColor),
      plotColorArray: [palette.lineColor, palette.noteTextColor, palette.primaryTextColor],
      // Drawings are kept for years, and today is another day tomorrow. A chart can still style the line itself.
      todayLineColor: 'transparent',
    },
  } as const;
}
