/*
 * Builds the ordered table that ties key chords to board commands. Small makers fill in the
 * cheatsheet group, label and conditions, and the table spreads their results into one list. A key
 * press runs the first entry whose chord and conditions both hold, so entries that share a chord
 * depend on their order: the slide keys stand before the nudges, and ending a presentation before
 * deselecting. Conditions and commands read the session at the key press, with `peek`, so building
 * the table needs no board.
 */
import { openAsk } from '../agent/askAgent';
import {
  addConnectedCard,
  addSiblingCard,
  cloneCard,
  focusedNode,
  selectNearestCard,
} from '../commands/connectedCards';
import { moveLayer } from '../commands/layers';
import { endPresentation, stepSlide, toggleLaser } from '../commands/presentation';
import { openQuickInsert } from '../commands/quickInsert';
import { openBoardSearch } from '../commands/search';
import {
  deleteSelection,
  duplicateSelection,
  nudgeSelection,
  openOrEditItem,
  ungroupSelection,
} from '../commands/selection';
import { finishCardEditing, setBoardTool, toggleCheatsheet, toggleFocusMode } from '../commands/tools';
import { zoomToActual, zoomToFit, zoomToSelection } from '../commands/zoom';
import { groupSelection } from '../host/runBoardOps';
import { toggleMinimap } from '../overlays/Minimap';
import { selectAll } from '../selectedItems';
import type { BoardSession, BoardTool } from '../session';
import { selectionSize } from '../store/CanvasStore';

/** The character in any case, or else the physical key. */
export interface BoardChord {
  /**
   * When present, this decides and `code` is not compared.
   */
  readonly key?: string;
  /**
   * For keys whose character depends on the keyboard layout: Shift with the 1 key gives "!" on
   * some layouts and something else on others, but the code stays "Digit1".
   */
  readonly code?: string;
  readonly mod?: boolean;
  readonly shift?: boolean;
  readonly alt?: boolean;
}

export interface BoardShortcut extends BoardChord {
  /**
   * Entries may share a label within a group; the cheatsheet then shows one row with all their
   * chords, while a tooltip hint takes the first.
   */
  readonly label: string;
  /** "editing": while a card's editor is open. */
  readonly when: 'idle' | 'editing' | 'any';
  /** Skipped on a read-only board. */
  readonly edits?: boolean;
  /** When it fails, a later entry may take the key. */
  readonly enabled?: (session: BoardSession) => boolean;
  /** Only listed: the platform acts on it. */
  readonly native?: boolean;
  /** In the cheatsheet; "General" when absent. */
  readonly group?: string;
  /**
   * The result is dropped: the key counts as handled as soon as this is called, and a promise is
   * not awaited.
   */
  readonly run: (session: BoardSession) => unknown;
}

type Conditions = Partial<Pick<BoardShortcut, 'when' | 'edits' | 'enabled' | 'native'>>;

/** Makes the entries of one cheatsheet group; they hold on an idle board unless told otherwise. */
function entriesOf(group: string) {
  // The conditions are spread last so that they can replace `when`: Tab passes "any" and so works
  // both on an idle board and in a card's editor.
  return (chord: BoardChord, label: string, run: BoardShortcut['run'], conditions: Conditions = {}): BoardShortcut => ({
    ...chord,
    label,
    when: 'idle',
    group,
    run,
    ...conditions,
  });
}

const tools = entriesOf('Tools');
const editing = entriesOf('Editing');
const presentation = entriesOf('Presentation');
const arrange = entriesOf('Arrange');
const view = entriesOf('View');

const edits: Conditions = { edits: true };
const native: Conditions = { native: true };
const onSelection: Conditions = { edits: true, enabled: ({ store }) => selectionSize(store.selection.peek()) > 0 };
/**
 * Narrower than `onSelection`: a selection of edges or strokes alone does not pass.
 */
const onNodes: Conditions = { edits: true, enabled: ({ store }) => store.selection.peek().nodes.size > 0 };
const onFocused: Conditions = { edits: true, enabled: (session) => Boolean(focusedNode(session)) };
const onEditable: Conditions = { edits: true, enabled: (session) => editableItem(session) !== undefined };
/**
 * Looks at the session as well as `when`, because the `editing` argument of the dispatcher is
 * whatever its caller passes.
 */
const inEditor: Conditions = { when: 'editing', edits: true, enabled: (session) => session.editing.peek() !== null };
/**
 * Must not be combined with `edits`: a session is read-only while it presents, so such an entry
 * would be skipped. Outside a presentation it fails, and ArrowRight falls through to the nudge.
 */
const presenting: Conditions = { enabled: (session) => session.presentation.peek() !== null };
/**
 * In an embedded board no entry takes these keys, so the event is neither stopped nor prevented
 * and can reach what surrounds the board.
 */
const notEmbedded: Conditions = { enabled: ({ mode }) => mode.peek() !== 'embed' };

/**
 * Unit steps with y growing downwards; a command scales them, so "Nudge 20 px" on ArrowUp moves by
 * (0, -20).
 */
const arrows = [
  { key: 'ArrowUp', direction: 'up', dx: 0, dy: -1 },
  { key: 'ArrowDown', direction: 'down', dx: 0, dy: 1 },
  { key: 'ArrowLeft', direction: 'left', dx: -1, dy: 0 },
  { key: 'ArrowRight', direction: 'right', dx: 1, dy: 0 },
] as const;

function tool(chord: BoardChord, name: string, id: BoardTool, conditions?: Conditions): BoardShortcut {
  return tools(chord, `${name} tool`, (session) => setBoardTool(session, id), conditions);
}

/**
 * Gives four entries with one label, which become a single cheatsheet row with four chords.
 */
function eachArrow(
  chord: BoardChord,
  label: string,
  run: (session: BoardSession, arrow: (typeof arrows)[number]) => unknown,
  conditions?: Conditions,
): BoardShortcut[] {
  // The arrow's key is set after the spread, so `chord` needs to carry just the modifiers.
  return arrows.map((arrow) => arrange({ ...chord, key: arrow.key }, label, (s) => run(s, arrow), conditions));
}

function layer(chord: BoardChord, label: string, to: Parameters<typeof moveLayer>[2]): BoardShortcut {
  return arrange(chord, label, (s) => moveLayer(s, [...s.store.selection.peek().nodes], to), onSelection);
}

/**
 * The sign of the step picks the label, so ArrowRight, PageDown and Space all come under "Next
 * slide".
 */
function slide(key: string, step: 1 | -1): BoardShortcut {
  return presentation({ key }, step > 0 ? 'Next slide' : 'Previous slide', (s) => stepSlide(s, step), presenting);
}

function editableItem(session: BoardSession): string | undefined {
  const { edges } = session.store.selection.peek();
  // A focused card wins over a selected edge. Without one, exactly one edge must be selected; with
  // two there is no telling which to open, so the result is undefined and Enter is not taken.
  return focusedNode(session)?.id ?? (edges.size === 1 ? [...edges][0] : undefined);
}

/**
 * Each press undoes one thing. With the cheatsheet open and the pen chosen, the first Escape
 * closes the sheet, the second returns to the select tool and the third clears the selection.
 */
function deselect(session: BoardSession): void {
  if (session.cheatsheet.peek()) toggleCheatsheet(session);
  else if (session.tool.peek() !== 'select') setBoardTool(session, 'select');
  else session.store.clearSelection();
}

/** Every chord of a board, in the order in which a key press is tried on them. */
export const boardShortcuts: readonly BoardShortcut[] = [
  tool({ key: 'v' }, 'Select', 'select'),
  tool({ key: 'h' }, 'Hand', 'hand'),
  tool({ key: 't' }, 'Text card', 'text', edits),
  tool({ key: 'n' }, 'Note from vault', 'note', edits),
  tool({ key: 'i' }, 'Media', 'media', edits),
  tool({ key: 'l' }, 'Web link', 'link', edits),
  tool({ key: 'g' }, 'Group', 'group', edits),
  tool({ key: 'c' }, 'Connect', 'connect', edits),
  tool({ key: 'p' }, 'Pen', 'pen', edits),
  tool({ key: 'p', shift: true }, 'Highlighter', 'highlighter', edits),
  tool({ key: 'e' }, 'Eraser', 'eraser', edits),
  tool({ key: 's' }, 'Lasso', 'lasso'),
  editing({ key: 'z', mod: true }, 'Undo', ({ store }) => store.undo(), edits),
  editing({ key: 'z', mod: true, shift: true }, 'Redo', ({ store }) => store.redo(), edits),
  editing({ key: 'a', mod: true }, 'Select all', ({ store }) => selectAll(store)),
  editing({ key: 'Enter' }, 'Edit card', (s) => openOrEditItem(s, editableItem(s) ?? ''), onEditable),
  slide('ArrowRight', 1),
  slide('PageDown', 1),
  slide(' ', 1),
  slide('ArrowLeft', -1),
  slide('PageUp', -1),
  presentation({ key: 'Escape' }, 'End presentation', endPresentation, presenting),
  editing({ key: 'Escape' }, 'Finish editing', finishCardEditing, { when: 'editing' }),
  editing({ key: 'Escape' }, 'Deselect', deselect),
  editing({ key: 'Tab' }, 'Add connected card', (s) => addConnectedCard(s, 'right'), { ...onFocused, when: 'any' }),
  editing({ key: 'Enter', shift: true }, 'Add sibling card', addSiblingCard, onFocused),
  editing({ key: 'Enter', mod: true }, 'Finish and add sibling', addSiblingCard, inEditor),
  editing({ key: 'd', mod: true }, 'Duplicate', duplicateSelection, onSelection),
  editing({ key: 'c', mod: true }, 'Copy', () => {}, native),
  editing({ key: 'x', mod: true }, 'Cut', () => {}, native),
  editing({ key: 'v', mod: true }, 'Paste', () => {}, native),
  editing({ key: 'g', mod: true }, 'Group selection', groupSelection, onNodes),
  editing({ key: 'g', mod: true, shift: true }, 'Ungroup', ungroupSelection, onNodes),
  ...eachArrow({}, 'Nudge', (s, { dx, dy }) => nudgeSelection(s, dx, dy), onSelection),
  ...eachArrow({ shift: true }, 'Nudge 20 px', (s, { dx, dy }) => nudgeSelection(s, 20 * dx, 20 * dy), onSelection),
  ...eachArrow({ alt: true }, 'Select nearest card', (s, { direction }) => selectNearestCard(s, direction)),
  ...eachArrow(
    { mod: true, shift: true },
    'Add connected card that way',
    (s, { direction }) => addConnectedCard(s, direction),
    onFocused,
  ),
  ...eachArrow(
    { alt: true, shift: true },
    'Clone card that way',
    (s, { direction }) => cloneCard(s, direction),
    onFocused,
  ),
  layer({ key: '[' }, 'Send backward', 'backward'),
  layer({ key: ']' }, 'Bring forward', 'forward'),
  layer({ key: '{', shift: true }, 'Send to back', 'back'),
  layer({ key: '}', shift: true }, 'Bring to front', 'front'),
  view({ key: '?', shift: true }, 'Keyboard shortcuts', toggleCheatsheet),
  editing({ key: 'Backspace' }, 'Delete selection', deleteSelection, edits),
  editing({ key: 'Delete' }, 'Delete selection', deleteSelection, edits),
  view({ code: 'Digit1', shift: true }, 'Zoom to fit', zoomToFit),
  view({ code: 'Digit2', shift: true }, 'Zoom to selection', zoomToSelection),
  view({ code: 'Digit0', shift: true }, 'Zoom to 100%', zoomToActual),
  { key: 'k', mod: true, label: 'Ask agent', when: 'idle', run: openAsk },
  tools({ key: 'k' }, 'Laser pointer', toggleLaser),
  view({ key: 'f', mod: true }, 'Search canvas', openBoardSearch, notEmbedded),
  view({ key: 'm' }, 'Toggle minimap', toggleMinimap, notEmbedded),
  view({ key: 'f', shift: true }, 'Toggle focus mode', toggleFocusMode),
  editing({ key: '/' }, 'Quick insert', openQuickInsert, edits),
];
