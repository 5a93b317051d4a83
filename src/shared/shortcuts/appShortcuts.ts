/*
 * Lists the keyboard shortcuts as plain data: which keys, what they are called and which action
 * they stand for. Nothing is run here; an entry only names its action, and `matchesShortcut` can
 * compare its keys with a key press. That comparison wants every modifier to be exactly as listed,
 * with a left-out one meaning "not held". So "u" goes back to the list and Shift+"u" marks as
 * unread, whichever stands first. Order matters only between entries with the very same keys, and
 * the mail entries are spliced into the middle of the app's list.
 */
import type { Shortcut } from './shortcutKeys';

/** What the handlers of the mail screens are given. */
export type MailKeyAction =
  | 'compose'
  | 'search'
  | 'next'
  | 'prev'
  | 'open'
  | 'back'
  | 'archive'
  | 'trash'
  | 'star'
  | 'read'
  | 'unread'
  | 'reply'
  | 'replyAll'
  | 'forward'
  | 'label'
  | 'move'
  | 'snooze'
  | 'select'
  | 'undo'
  | 'clear';

/** What each does stands in `shell/navigation/shortcutActions.ts`. */
export type AppShortcutAction =
  | 'quickSwitcher'
  | 'commandPalette'
  | 'search'
  | 'paletteSearch'
  | 'split'
  | 'splitOtherWay'
  | 'closePane'
  | 'nextPane'
  | 'previousPane'
  | 'toggleSidebar'
  | 'toggleInspector'
  | 'goToTerminal'
  | 'newAgentSession'
  | 'showInfo'
  | 'showFormat'
  | 'showStyle'
  | 'historyBack'
  | 'historyForward'
  | 'toggleReading'
  | 'newTask'
  | 'dailyNote'
  | 'openEmail'
  | 'share'
  | 'closeTab'
  | 'newWindow'
  | 'settings'
  | 'closePalette';

/**
 * The group decides which actions are possible, so checking `group === 'Email'` narrows `action`
 * to those of mail. Don't look at `action` alone: "search" is in both sets, as "/" in the Email
 * group and as mod+Shift+"f" in Navigation, and the two search different things. Nor do the keys
 * alone always tell entries apart. Escape without modifiers stands both for "clear" and, further
 * down, for "closePalette", and only the latter is marked `global`. A lookup by keys alone would
 * stop at "clear".
 */
export type ShortcutEntry = Shortcut & {
  /**
   * For people to read, not for finding an entry. Two keys may share a label, as "o" and Enter
   * both say "Open", and two labels may share an action, as mod+"p" and mod+"o" both stand for
   * "quickSwitcher".
   */
  readonly label: string;
  /** Holds wherever the focus is. */
  readonly global?: boolean;
} & (
    | { readonly group: 'Email'; readonly action: MailKeyAction }
    | {
        /**
         * A new group for app actions has to be added here before an entry can use it. "Email"
         * must stay out of this list, or checking the group would no longer tell the two kinds of
         * action apart.
         */
        readonly group: 'Navigation' | 'Panels' | 'Terminal' | 'Editing' | 'Tasks' | 'General';
        /**
         * A misspelt action, or one of mail under another group, fails to compile. An action that
         * no entry uses does not, so removing an entry leaves its name behind in the union.
         */
        readonly action: AppShortcutAction;
      }
  );

/** The keys of the mail list and the reader. */
export const mailShortcuts: readonly ShortcutEntry[] = [
  { key: 'c', label: 'New email', group: 'Email', action: 'compose' },
  { key: '/', label: 'Search email', group: 'Email', action: 'search' },
  { key: 'j', label: 'Next conversation', group: 'Email', action: 'next' },
  { key: 'k', label: 'Previous conversation', group: 'Email', action: 'prev' },
  { key: 'o', label: 'Open', group: 'Email', action: 'open' },
  { key: 'Enter', label: 'Open', group: 'Email', action: 'open' },
  { key: 'u', label: 'Back to list', group: 'Email', action: 'back' },
  { key: 'e', label: 'Archive', group: 'Email', action: 'archive' },
  { key: '#', shift: true, label: 'Move to Trash', group: 'Email', action: 'trash' },
  { key: 's', label: 'Star', group: 'Email', action: 'star' },
  { key: 'i', shift: true, label: 'Mark as read', group: 'Email', action: 'read' },
  { key: 'u', shift: true, label: 'Mark as unread', group: 'Email', action: 'unread' },
  { key: 'r', label: 'Reply', group: 'Email', action: 'reply' },
  { key: 'a', label: 'Reply all', group: 'Email', action: 'replyAll' },
  { key: 'f', label: 'Forward', group: 'Email', action: 'forward' },
  { key: 'l', label: 'Label…', group: 'Email', action: 'label' },
  { key: 'v', label: 'Move to…', group: 'Email', action: 'move' },
  { key: 'b', label: 'Snooze…', group: 'Email', action: 'snooze' },
  { key: 'x', label: 'Select', group: 'Email', action: 'select' },
  { key: 'z', label: 'Undo', group: 'Email', action: 'undo' },
  { key: 'Escape', label: 'Clear selection', group: 'Email', action: 'clear' },
];

/** The keys that the app calls its own; the first match counts. On the phone, only those of mail are bound. */
export const appShortcuts: readonly ShortcutEntry[] = [
  { key: 'p', mod: true, label: 'Quick switcher', group: 'Navigation', action: 'quickSwitcher' },
  { key: 'p', mod: true, shift: true, label: 'Command palette', group: 'Navigation', action: 'commandPalette' },
  { key: 'o', mod: true, label: 'Quick switcher (alternate)', group: 'Navigation', action: 'quickSwitcher' },
  { key: 'f', mod: true, shift: true, label: 'Search the vault', group: 'Navigation', action: 'search' },
  { key: 'f', mod: true, alt: true, label: 'Search from the palette', group: 'Navigation', action: 'paletteSearch' },
  { key: '\\', mod: true, label: 'Split right', group: 'Panels', action: 'split' },
  { key: '\\', mod: true, shift: true, label: 'Split down', group: 'Panels', action: 'splitOtherWay' },
  { key: 'w', mod: true, alt: true, label: 'Close pane', group: 'Panels', action: 'closePane' },
  { key: ']', mod: true, alt: true, label: 'Focus next pane', group: 'Panels', action: 'nextPane' },
  { key: '[', mod: true, alt: true, label: 'Focus previous pane', group: 'Panels', action: 'previousPane' },
  { key: 'b', mod: true, alt: true, label: 'Toggle sidebar', group: 'Panels', action: 'toggleSidebar' },
  { key: 'i', mod: true, alt: true, label: 'Toggle inspector', group: 'Panels', action: 'toggleInspector' },
  { key: 'j', mod: true, label: 'Go to terminal', group: 'Terminal', action: 'goToTerminal' },
  { key: 'j', mod: true, shift: true, label: 'New agent session', group: 'Terminal', action: 'newAgentSession' },
  { key: '1', mod: true, alt: true, label: 'Show info', group: 'Panels', action: 'showInfo' },
  { key: '2', mod: true, alt: true, label: 'Show format', group: 'Panels', action: 'showFormat' },
  { key: '3', mod: true, alt: true, label: 'Show style', group: 'Panels', action: 'showStyle' },
  { key: 'ArrowLeft', mod: true, alt: true, label: 'Back', group: 'Navigation', action: 'historyBack' },
  { key: 'ArrowRight', mod: true, alt: true, label: 'Forward', group: 'Navigation', action: 'historyForward' },
  { key: 'e', mod: true, label: 'Toggle reading mode', group: 'Editing', action: 'toggleReading' },
  { key: 't', mod: true, alt: true, label: 'New task', group: 'Tasks', action: 'newTask' },
  { key: 'd', mod: true, shift: true, label: "Open today's note", group: 'Navigation', action: 'dailyNote' },
  { key: 'm', mod: true, shift: true, label: 'Open Email', group: 'Navigation', action: 'openEmail' },
  ...mailShortcuts,
  { key: 's', mod: true, shift: true, label: 'Share…', group: 'General', action: 'share' },
  { key: 'w', mod: true, label: 'Close tab', group: 'General', action: 'closeTab' },
  { key: 'n', mod: true, shift: true, label: 'New window', group: 'General', action: 'newWindow' },
  { key: ',', mod: true, label: 'Settings', group: 'General', action: 'settings' },
  { key: 'Escape', global: true, label: 'Close the command palette', group: 'General', action: 'closePalette' },
];
