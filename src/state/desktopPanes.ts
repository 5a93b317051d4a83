/**
 * What the desktop build does with its panes and code shared with it may call. The phone has one pane, and its host
 * decides what that shows, so none of it does anything here.
 */
const nothing = (..._arguments: readonly unknown[]): void => {};

export const desktopPanes = {
  activateLeaf: nothing,
  closePane: nothing,
  focusPaneBy: nothing,
  historyStep: nothing,
  renameLeafTargets: nothing,
  saveViewState: nothing,
  showInspector: nothing,
  splitPane: nothing,
  toggleInspector: nothing,
  toggleReadingMode: nothing,
  toggleSidebar: nothing,
} as const;

/** Whether the sidebar is open. Nothing on the phone closes it, since the app draws it. */
export const sidebarState = 'open';
