/*
 * Opens a menu at the pressed button, with entries for the open page, for text commands and for
 * the theme. `menuEntries` builds them from the current state, so it is handed over as a function
 * instead of a list made beforehand.
 */
import { IconButton } from '../../src/shared/controls/IconButton';
import { type MenuEntry, openMenu } from '../../src/shared/menu/menuState';
import { chooseTheme, currentTheme, type Theme } from './appearance';
import { runCommand, textCommands } from './editCommands';
import { tellFailure } from './failures';
import { pageEntries } from './pageMenu';

const themes: readonly (readonly [Theme, label: string, icon: string])[] = [
  ['system', 'System', 'monitor'],
  ['light', 'Light', 'sun'],
  ['dark', 'Dark', 'moon'],
];

/** At the end of each bar: what is needed now and then. */
export function MoreButton() {
  const open = ({ currentTarget }: MouseEvent) => {
    if (currentTarget instanceof Element) openMenu(currentTarget, menuEntries, { align: 'end' });
  };
  return <IconButton icon="ellipsis" label="More" onClick={open} />;
}

function menuEntries(): readonly MenuEntry[] {
  // One entry is checked at a time, since `currentTheme` answers `system` for whatever is neither
  // light nor dark.
  const themeEntries = themes.map(([theme, label, icon]) => ({
    label,
    icon,
    radio: true,
    checked: currentTheme() === theme,
    // Storing the theme is asynchronous, so a failure has to be caught here to be told.
    run: () => void chooseTheme(theme).catch(tellFailure),
  }));
  const textEntries = textCommands.value.map((command) => ({
    label: command.label,
    icon: command.icon,
    run: () => runCommand(command),
  }));
  return [
    ...pageEntries(),
    ...textEntries,
    ...(textEntries.length ? (['sep'] as const) : []),
    { heading: 'Appearance' },
    ...themeEntries,
  ];
}
