/** Bounds and choices that the readers of the state files share with the screens that offer them. */

interface WidthBounds {
  readonly min: number;
  readonly default: number;
  readonly max: number;
}

/** Remembered views of bases, and of boards. */
export const maxActiveViews = 64;
export const maxCanvasCameras = 200;

export const inkSizes = [2, 4, 8, 14] as const;
export const recentsLimitChoices = [50, 100, 250] as const;

export const taskDetailWidthBounds: WidthBounds = { min: 280, default: 380, max: 720 };
export const taskSheetWidthBounds: WidthBounds = { min: 360, default: 440, max: 720 };
export const mailListWidthBounds: WidthBounds = { min: 300, default: 380, max: 560 };

export const canvasDefaults = {
  snapGrid: true,
  snapObjects: true,
  minimap: false,
  grid: 'dots',
  penMode: 'auto',
  inkTool: { tool: 'pen', color: '', size: 4 },
  views: {},
} as const;
