import type { CanvasNodeRecord } from '../../bridge/records/boards';
import type { MenuEntry, MenuItem } from '../../shared/menu/menuState';
import { text } from '../../shared/recordRules';
import { deleteSelection } from '../commands/selection';
import { styleAttributesPatch } from '../document/editCanvas';
import { type StyleKey, styleAttr } from '../document/readCanvas';
import { editSelection, selectedItems } from '../selectedItems';
import type { BoardSession } from '../session';
import { colourPresets, commonValue, type StyleOption } from '../styleOptions';

/** Undefined: the default. Null: the items differ. */
type Current = string | undefined | null;
type Setter = (value: string | undefined) => void;
type Styled = Pick<CanvasNodeRecord, 'styleAttributes'>;

/** The entries whose condition held. */
export function shownEntries(...entries: readonly (MenuEntry | false)[]): MenuEntry[] {
  return entries.filter((entry) => entry !== false);
}

/** One radio entry for each option. */
function optionMenu(
  options: readonly Pick<StyleOption, 'value' | 'label'>[],
  current: Current,
  set: Setter,
): MenuEntry[] {
  return options.map(({ value, label }) => ({ label, radio: true, checked: value === current, run: () => set(value) }));
}

/** Opens the platform's colour picker. */
function pickCustomColour(current: Current, onPick: (colour: string) => void): void {
  const input = document.createElement('input');
  input.type = 'color';
  input.className = 'orvu-canvas-colour-picker';
  input.value = current && /^#[\da-f]{6}$/i.test(current) ? current : '#808080';
  input.addEventListener('change', () => {
    onPick(input.value);
    input.remove();
  });
  input.addEventListener('blur', () => input.remove());
  // A picker that is dismissed without ever having had the focus tells nothing, and leaves its input behind.
  document.querySelector(`.${input.className}`)?.remove();
  document.body.append(input);
  try {
    input.showPicker();
  } catch {
    input.click();
  }
}

function colourMenu(current: Current, set: Setter): MenuEntry[] {
  const isCustom = current?.startsWith('#') ?? false;
  return [
    ...optionMenu([{ value: undefined, label: 'None' }, ...colourPresets], current, set),
    'sep',
    {
      label: isCustom ? `Custom (${current})…` : 'Custom…',
      radio: true,
      checked: isCustom,
      run: () => pickCustomColour(current, set),
    },
  ];
}

/** The entry "Colour" of a menu, for the selected items of one kind. */
export function colourEntry(session: BoardSession, kind: 'nodes' | 'edges' | 'strokes'): MenuItem {
  const current = commonValue<{ color?: string }, Current>(
    selectedItems(session.store)[kind],
    ({ color }) => text(color, '') || undefined,
  );
  const none = kind === 'strokes' ? '' : undefined;
  const set: Setter = (color) => editSelection(session, 'Colour', { [kind]: () => ({ color: color ?? none }) });
  return { label: 'Colour', icon: 'palette', items: colourMenu(current, set) };
}

/** The choices of one style attribute of the selected cards or edges. */
export function styleMenu(
  session: BoardSession,
  kind: 'nodes' | 'edges',
  key: StyleKey,
  options: readonly StyleOption[],
  undoLabel: string,
): MenuEntry[] {
  const current = commonValue(selectedItems(session.store)[kind], (item: Styled) => styleAttr(item, key));
  return optionMenu(options, current, (value) =>
    editSelection(session, undoLabel, { [kind]: (item: Styled) => styleAttributesPatch(item, { [key]: value }) }),
  );
}

/** How the menu of any item ends. */
export function deleteEntries(session: BoardSession): MenuEntry[] {
  return ['sep', { label: 'Delete', icon: 'trash-2', kbd: '⌫', danger: true, run: () => deleteSelection(session) }];
}
