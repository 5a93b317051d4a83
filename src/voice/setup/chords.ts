import { appShortcuts } from '../../shared/shortcuts/appShortcuts';
import { matchesShortcut, shortcutPlatform } from '../../shared/shortcuts/shortcutKeys';

const modifierOrder: readonly string[] = ['Ctrl', 'Alt', 'Shift', 'Super'];

const reservedChords = [
  'Super+L',
  'Ctrl+Alt+Delete',
  'Alt+Tab',
  'Alt+F4',
  'Win',
  'Super',
  'Ctrl+Alt+Del',
  'Ctrl+Shift+Escape',
];

const modifierNames = new Map([
  ['Control', 'Ctrl'],
  ['Meta', 'Super'],
  ['OS', 'Super'],
  ['Alt', 'Alt'],
  ['Shift', 'Shift'],
]);

/** A key's name in a chord; null for one that has none. Letters and digits go by their place on the keyboard. */
export function chordKeyName({ key, code }: Pick<KeyboardEvent, 'key' | 'code'>): string | null {
  const named = modifierNames.get(key) ?? /^(?:Key|Digit)(.)$/.exec(code)?.[1] ?? /^(?:F\d\d?|Space)$/.exec(code)?.[0];
  if (named) return named;
  if (key === 'Unidentified' || key === 'Dead') return null;
  return key.length === 1 ? key.toUpperCase() : key;
}

/** A shortcut as text, such as "Ctrl+Shift+A": modifiers in their order, then the other keys as they were pressed. */
export function chordText(keys: ReadonlySet<string>): string {
  return [...new Set([...modifierOrder.filter((name) => keys.has(name)), ...keys])].join('+');
}

/** Why a chord can't be used; null when it can. Modifiers alone will do. */
export function chordProblem(chord: string): string | null {
  if (chord === '') return 'Press a shortcut.';
  if (reservedChords.includes(chord)) return `${chord} belongs to the system.`;
  // "+" is a key, too.
  const keys = chord.split(/(?<=[^+])\+/);
  const key = keys.find((name) => !modifierOrder.includes(name));
  if (key === undefined) return null;
  if (keys.length === 1) return 'Add a modifier key, like Ctrl.';
  const press = {
    key,
    ctrlKey: keys.includes('Ctrl'),
    metaKey: keys.includes('Super'),
    shiftKey: keys.includes('Shift'),
    altKey: keys.includes('Alt'),
  };
  const taken = appShortcuts.find((shortcut) => matchesShortcut(shortcut, press, shortcutPlatform()));
  return taken ? `${chord} is orvu's ${taken.label} shortcut.` : null;
}
