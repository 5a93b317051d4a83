/*
 * Draws the strip of tool buttons, with the inspector toggle and a menu for the pen mode beside
 * it. A click hands the tool's id to `setBoardTool`; the pressed look comes back from
 * `session.tool`, not from the click. When the tool or the board's width changes, a layout effect
 * scrolls the strip until the pressed button is in view. The sheet's open state belongs to the
 * parent, which passes it in with its toggle.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { Icon } from '../../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { liftToasts } from '../../shared/toast/toast';
import { type CanvasSettings, canvasSettings, patchCanvasSettings } from '../boardSettings';
import { setBoardTool } from '../commands/tools';
import { penSensed } from '../ink/penMode';
import type { BoardSession, BoardTool } from '../session';
import { shortcutHint } from '../shortcuts/chordText';

interface BoardToolbarProps {
  readonly session: BoardSession;
  readonly sheetOpen: boolean;
  readonly onToggleSheet: () => void;
}

/**
 * The order here is the order on screen. A label also serves as a key: the shortcut hint is looked
 * up as the label plus "tool", so rewording one can lose its hint. Note, media and link run an
 * action and leave `session.tool` alone, so clicking them does not move the pressed mark.
 */
const boardTools: readonly { readonly id: BoardTool; readonly icon: string; readonly label: string }[] = [
  { id: 'select', icon: 'mouse-pointer-2', label: 'Select' },
  { id: 'hand', icon: 'hand', label: 'Hand' },
  { id: 'text', icon: 'sticky-note', label: 'Text card' },
  { id: 'note', icon: 'file-text', label: 'Note from vault' },
  { id: 'media', icon: 'image', label: 'Media' },
  { id: 'link', icon: 'globe', label: 'Web link' },
  { id: 'group', icon: 'square-dashed', label: 'Group' },
  { id: 'connect', icon: 'spline', label: 'Connect' },
  { id: 'pen', icon: 'pen-line', label: 'Pen' },
  { id: 'highlighter', icon: 'highlighter', label: 'Highlighter' },
  { id: 'eraser', icon: 'eraser', label: 'Eraser' },
  { id: 'lasso', icon: 'lasso', label: 'Lasso' },
];

function penModeMenu(): MenuEntry[] {
  // Read anew on each call. `openMenu` is given this function rather than a finished list, and the
  // entries keep the menu open, so the checked one can follow the setting.
  const current = canvasSettings.value.penMode;
  const entry = (penMode: CanvasSettings['penMode'], label: string): MenuEntry => ({
    label,
    radio: true,
    keepOpen: true,
    checked: penMode === current,
    run: () => patchCanvasSettings({ penMode }),
  });
  return [
    { heading: 'Pen mode' },
    entry('auto', current === 'auto' && penSensed.value ? 'Automatic (pen detected)' : 'Automatic'),
    entry('on', 'On: pen draws, touch pans'),
    entry('off', 'Off: pen acts as a mouse'),
  ];
}

/** Scrolls the strip alone: `scrollIntoView` would also move what is around the board. */
function revealPressed(strip: HTMLElement): void {
  // The strip holds only the tools, so a pressed inspector button is not found by mistake.
  const pressed = strip.querySelector('[aria-pressed="true"]')?.getBoundingClientRect();
  if (!pressed) return;
  const { left, right } = strip.getBoundingClientRect();
  // Half a button's width is kept free beside the pressed one, so that part of its neighbour shows
  // and hints that the strip scrolls.
  const peek = pressed.width / 2;
  // Each term is zero while its side has room. In a strip from 0 to 300, a button from 280 to 320
  // has a peek of 20: the left term is 0, the right one 320 + 20 - 300 = 40, so the strip scrolls
  // by 40. The browser clamps `scrollLeft` at both ends.
  strip.scrollLeft += Math.min(0, pressed.left - peek - left) + Math.max(0, pressed.right + peek - right);
}

/** The tools scroll where they don't fit; "Inspector" and "More" stay in sight. */
export function BoardToolbar({ session, sheetOpen, onToggleSheet }: BoardToolbarProps) {
  const tools = useRef<HTMLDivElement>(null);
  const tool = session.tool.value;
  // Reading the size signal renders the toolbar again on a resize, which lets the effect below see
  // the new width.
  const { width } = session.camera.size.value;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the pressed button is that of the tool, and fewer fit on a phone that is turned
  useLayoutEffect(() => {
    // Runs after the new `aria-pressed` is in the DOM and before the browser paints, so the strip
    // does not visibly jump.
    if (tools.current) revealPressed(tools.current);
  }, [tool, width]);
  return (
    <div ref={liftToasts} class="orvu-canvas-toolbar" role="toolbar" aria-label="Canvas tools" data-canvas-chrome="">
      <div ref={tools} class="orvu-canvas-tools" data-canvas-scroll="">
        {boardTools.map(({ id, icon, label }) => (
          <button
            key={id}
            type="button"
            class="orvu-btn mod-icon mod-ghost"
            aria-label={label}
            title={label + shortcutHint(`${label} tool`)}
            aria-pressed={id === tool}
            onClick={() => setBoardTool(session, id)}
          >
            <Icon name={icon} />
          </button>
        ))}
      </div>
      <span class="orvu-canvas-sep" />
      <button
        type="button"
        class="orvu-btn mod-icon mod-ghost mod-coarse"
        aria-label="Inspector"
        title="Inspector"
        aria-pressed={sheetOpen}
        onClick={onToggleSheet}
      >
        <Icon name="sliders-horizontal" />
      </button>
      <button
        type="button"
        class="orvu-btn mod-icon mod-ghost"
        aria-label="More"
        title="More"
        aria-haspopup="menu"
        onClick={(event) => openMenu(event.currentTarget, penModeMenu, { align: 'end' })}
      >
        <Icon name="ellipsis" />
      </button>
    </div>
  );
}
