import { isPhone } from '../shared/isPhone';
import { type MenuItem, openMenu } from '../shared/menu/menuState';
import { activePaneId } from './leaves';
import { type LinkClickIntent, linkClickIntent, openInSplit, openNote } from './navigate';

type Open = (options: LinkClickIntent) => void;

const middleButton = 1;

/** Opens a note where a click asked for it. The phone has no place beside its pane, so a split opens nothing. */
export function openInPane(
  path: string,
  options: (LinkClickIntent & { readonly pane?: string }) | { readonly pane: string } = {},
): void {
  if ('split' in options) openInSplit(options.pane ?? activePaneId.peek() ?? undefined, options.split, path);
  else openNote(path, 'newTab' in options ? { newTab: true } : {});
}

/** The other places to open something in. The phone's menus leave them out. */
function openInPaneEntries(open: Open): MenuItem[] {
  return [
    { label: 'Open in new tab', icon: 'plus', desktopOnly: true, run: () => open({ newTab: true }) },
    { label: 'Open to the right', icon: 'columns-2', desktopOnly: true, run: () => open({ split: 'right' }) },
    { label: 'Open below', icon: 'rows-3', desktopOnly: true, run: () => open({ split: 'down' }) },
  ];
}

/** Handlers to spread on a row: the middle button opens it, and starts no auto-scroll. */
function middleClickHandlers(open: () => void) {
  return {
    onMouseDown(event: MouseEvent): void {
      if (event.button === middleButton) event.preventDefault();
    },
    onAuxClick(event: MouseEvent): void {
      if (event.button !== middleButton) return;
      event.preventDefault();
      open();
    },
  };
}

/** Handlers to spread on a row that opens something: click, middle click and, but for the phone, context menu. */
export function openHandlers(open: Open) {
  return {
    ...middleClickHandlers(() => open({ newTab: true })),
    onClick: (event: MouseEvent): void => open(linkClickIntent(event)),
    onContextMenu(event: MouseEvent): void {
      event.preventDefault();
      if (!isPhone()) openMenu({ x: event.clientX, y: event.clientY }, openInPaneEntries(open));
    },
  };
}
