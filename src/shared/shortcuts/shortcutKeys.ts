export interface Shortcut {
  /** The key as a key event names it. */
  readonly key: string;
  /** Command on a Mac, Control elsewhere. */
  readonly mod?: boolean;
  readonly shift?: boolean;
  readonly alt?: boolean;
}

export type ShortcutPlatform = 'meta' | 'ctrl';

type KeyPress = Pick<KeyboardEvent, 'key' | 'metaKey' | 'ctrlKey' | 'shiftKey' | 'altKey'>;

/** What a key is called where its own name would be long. */
const shortcutKeySymbols: Readonly<Record<string, string>> = {
  ArrowLeft: '←',
  ArrowRight: '→',
  ArrowUp: '↑',
  ArrowDown: '↓',
  Escape: 'Esc',
};

const modifierLabels = {
  meta: { mod: '⌘', alt: '⌥', shift: '⇧', joint: '' },
  ctrl: { mod: 'Ctrl', alt: 'Alt', shift: 'Shift', joint: '+' },
} as const;

let platform: ShortcutPlatform | undefined;

/** Which key is "mod" on this device; the first answer is kept. */
export function shortcutPlatform(): ShortcutPlatform {
  platform ??= navigator.platform.startsWith('Mac') ? 'meta' : 'ctrl';
  return platform;
}

/** A shortcut as people read it: "⌘⇧S" or "Ctrl+Shift+S". */
export function formatShortcutKeys(
  { key, mod, alt, shift }: Shortcut,
  on: ShortcutPlatform = shortcutPlatform(),
): string {
  const labels = modifierLabels[on];
  const keyLabel = Object.hasOwn(shortcutKeySymbols, key) ? shortcutKeySymbols[key] : key.toUpperCase();
  return [mod && labels.mod, alt && labels.alt, shift && labels.shift, keyLabel].filter(Boolean).join(labels.joint);
}

/** The label of mod plus a key on this device. */
export function shortcutLabel(
  key: string,
  modifiers: { readonly shift?: boolean; readonly alt?: boolean } = {},
): string {
  return formatShortcutKeys({ ...modifiers, key, mod: true });
}

/** True when a key press is this shortcut. The other platform's mod key is not looked at. */
export function matchesShortcut(
  { key, mod = false, shift = false, alt = false }: Shortcut,
  press: KeyPress,
  on: ShortcutPlatform,
): boolean {
  return (
    press.key.toLowerCase() === key.toLowerCase() &&
    (on === 'meta' ? press.metaKey : press.ctrlKey) === mod &&
    press.shiftKey === shift &&
    press.altKey === alt
  );
}
