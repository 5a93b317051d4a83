import { noteWritten } from '../../bridge/vaultChanges';
import type { MenuEntry } from '../../shared/menu/menuState';
import { revealPath, setSidebarView } from '../../state/explorer/treeState';
import { trashPath } from '../../state/files/moveFiles';
import { openNote } from '../../state/navigate';
import { tasksByPath } from '../../state/tasks/taskMap';
import { taskStatusItems } from '../../tasks/marks/markMenus';
import { type CalendarItem, itemLabel } from '../calendarItem';
import { createNoteForOccurrence } from '../createEvent';
import { systemEventTitle } from '../systemEvents';

function revealInTree(path: string): void {
  setSidebarView('files');
  revealPath(path);
}

function deleteEvent(path: string): void {
  trashPath(path);
  noteWritten(path);
}

function entriesOfKind({ kind, path, readonly }: CalendarItem): MenuEntry[] {
  const task = kind === 'task' && tasksByPath.peek().get(path);
  if (task) return ['sep', { label: 'Status', icon: 'square-check', items: taskStatusItems(task) }];
  if (kind !== 'event' || readonly) return [];
  return ['sep', { label: 'Delete event', icon: 'trash-2', danger: true, run: () => deleteEvent(path) }];
}

/** The context menu of an item. It may be empty. */
export function calendarItemMenu(item: CalendarItem): MenuEntry[] {
  const { path, systemId, live } = item;
  if (systemId !== undefined) {
    if (!live) return [];
    return [
      { heading: systemEventTitle(live) },
      { label: 'Create note for this occurrence', icon: 'file-plus', run: () => createNoteForOccurrence(live) },
    ];
  }
  return [
    { heading: itemLabel(item) },
    { label: 'Open', icon: 'file-text', run: () => openNote(path) },
    { label: 'Open in new tab', icon: 'plus', run: () => openNote(path, { newTab: true }) },
    { label: 'Reveal in tree', icon: 'folder-open', run: () => revealInTree(path) },
    ...entriesOfKind(item),
  ];
}
