import type { ComponentType } from 'preact';
import { CalendarTab } from './CalendarTab';
import { FileList } from './FileList';
import { MailTab } from './MailTab';
import { MeetingsTab } from './MeetingsTab';
import { TaskLists } from './TaskLists';

/** An area of the app. */
export interface Tab {
  readonly label: string;
  readonly icon: string;
  /** Lists what can be opened there; `TargetList` draws any such list. */
  readonly Pane: ComponentType;
}

/** The bar of tabs, in order. The first is where people begin. */
export const tabs: readonly Tab[] = [
  { label: 'Files', icon: 'folder-tree', Pane: FileList },
  { label: 'Tasks', icon: 'list-checks', Pane: TaskLists },
  { label: 'Calendar', icon: 'calendar', Pane: CalendarTab },
  { label: 'Mail', icon: 'mail', Pane: MailTab },
  { label: 'Meetings', icon: 'audio-lines', Pane: MeetingsTab },
];
