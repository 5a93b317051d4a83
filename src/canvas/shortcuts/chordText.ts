import { formatShortcutKeys } from '../../shared/shortcuts/shortcutKeys';
import { type BoardChord, type BoardShortcut, boardShortcuts } from './boardShortcuts';

export interface CheatsheetGroup {
  readonly name: string;
  readonly rows: readonly { readonly label: string; readonly chords: readonly string[] }[];
}

const boardKeySymbols: Readonly<Record<string, string>> = {
  Enter: '↵',
  Tab: '⇥',
  Backspace: '⌫',
  Delete: '⌦',
  PageUp: 'PgUp',
  PageDown: 'PgDn',
  ' ': 'Space',
};

/** A chord as people read it. A sign such as "?" says by itself that it needs Shift. */
function chordText(chord: BoardChord): string {
  const key = chord.key ?? chord.code?.replace(/^(Digit|Key)/, '') ?? '';
  const symbol = boardKeySymbols[key];
  const shift = Boolean(chord.shift) && !/^[^a-z\d]$/i.test(key);
  const text = formatShortcutKeys({ ...chord, key: symbol ?? key, shift });
  return symbol ? text.replace(symbol.toUpperCase(), symbol) : text;
}

/** " (V)", to follow a tooltip; empty for a label that no shortcut has. */
export function shortcutHint(label: string): string {
  const entry = boardShortcuts.find((entry) => entry.label === label);
  return entry ? ` (${chordText(entry)})` : '';
}

/** Groups, and the labels in them, in the order in which they first occur. */
export function cheatsheetGroups(table: readonly BoardShortcut[] = boardShortcuts): CheatsheetGroup[] {
  const groups = new Map<string, Map<string, Set<string>>>();
  for (const entry of table) {
    const { group = 'General', label } = entry;
    const rows = groups.get(group) ?? new Map<string, Set<string>>();
    groups.set(group, rows.set(label, (rows.get(label) ?? new Set<string>()).add(chordText(entry))));
  }
  return [...groups].map(([name, rows]) => ({
    name,
    rows: [...rows].map(([label, chords]) => ({ label, chords: [...chords] })),
  }));
}
