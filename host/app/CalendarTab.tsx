import { signal } from '@preact/signals';
import type { ComponentChildren } from 'preact';
import { useEffect } from 'preact/hooks';
import type { ExplorerCalendar } from '../../src/bridge/records/explorer';
import { Avatar } from '../../src/shared/blocks/Avatar';
import { SwitchRow } from '../../src/shared/controls/SwitchRow';
import { calendarRangeModes, calendarViews } from '../../src/shared/dates/calendarRanges';
import { prompt } from '../../src/shared/dialog/dialogState';
import { Icon } from '../../src/shared/icons/Icon';
import { type MenuItem, openMenu } from '../../src/shared/menu/menuState';
import { toast } from '../../src/shared/toast/toast';
import { type ContentPage, contentPage } from './contentPage';
import { openVisit } from './currentRoute';
import { tellFailure } from './failures';
import { callHost } from './hostRoute';
import { snapshot, takeSnapshot } from './snapshot';
import { TargetList } from './TargetList';
import { startEvent } from './typing';

const views = calendarViews.map((target) => {
  const { label, icon } = calendarRangeModes[target];
  return { kind: 'calendar', target, label, icon };
});

const sourceRows = [
  ['events', 'Events', 'calendar'],
  ['tasks', 'Tasks', 'circle-check-big'],
  ['daily', 'Daily notes', 'notebook-pen'],
  ['notes', 'Dated notes', 'file-text'],
  ['mentions', 'Mentions in text', 'quote'],
  ['system', 'System calendars', 'calendar-sync'],
] as const;

/** Has the page change something, and shows the outcome without waiting for its next snapshot. */
function change(work: (page: ContentPage) => void): void {
  const page = contentPage.peek();
  if (!page) return;
  try {
    work(page);
    takeSnapshot(JSON.parse(page.explorerSnapshot()));
  } catch (error) {
    tellFailure(error);
  }
}

async function newCalendar(): Promise<void> {
  const name = await prompt({ title: 'New calendar', label: 'Name', value: '', confirmLabel: 'Create' });
  if (name === null) return;
  change((page) => {
    page.createCalendarFolder(name);
    // It isn't listed before it has an event.
    toast(`New events can go into ${name.trim()} now`);
  });
}

function newEvent(): void {
  openVisit({ kind: 'calendar', target: 'day' });
  void startEvent();
}

const newEntries: readonly MenuItem[] = [
  { label: 'New event', icon: 'calendar-plus', run: newEvent },
  { label: 'New calendar', icon: 'folder-plus', run: () => void newCalendar() },
];

interface ToggleRowProps {
  readonly icon: string;
  readonly label: string;
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  readonly children?: ComponentChildren;
}

function ToggleRow({ icon, children, ...toggle }: ToggleRowProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the switch is the control
    <label class="orvu-list-row">
      <Icon name={icon} />
      <span class="orvu-row-label" dir="auto">
        {toggle.label}
      </span>
      {children}
      <SwitchRow {...toggle} />
    </label>
  );
}

function CalendarRow({ name, shared, members, hidden }: ExplorerCalendar & { readonly hidden: readonly string[] }) {
  const others = hidden.filter((other) => other !== name);
  return (
    <ToggleRow
      icon={shared ? 'users' : 'calendar'}
      label={name}
      checked={!hidden.includes(name)}
      onChange={(isShown) => change((page) => page.setCalendarHidden(isShown ? others : [...others, name]))}
    >
      {members.map((member) => (
        <Avatar key={member.id} id={member.id} name={member.name} />
      ))}
    </ToggleRow>
  );
}

/** The titles of the phone's calendars, which the page leaves to its host to list. */
const phoneCalendars = signal<readonly string[]>([]);

/** Also called at the start: the tab would jump if they came only once it is shown. */
export function readPhoneCalendars(): void {
  callHost('host.calendarSyncStatus')
    .then(({ calendars }) => {
      phoneCalendars.value = calendars.filter(({ enabled }) => enabled).map(({ title }) => title);
    })
    .catch(tellFailure);
}

/** The calendar's views, and below them the chooser of what it shows. */
export function CalendarTab() {
  const { sources = {}, hidden = [], calendars = [] } = snapshot.value?.calendar ?? {};
  useEffect(readPhoneCalendars, []);
  const onPhone = phoneCalendars.value.map((name) => ({ name, folder: '', shared: false, members: [] }));
  const all = [...calendars, ...onPhone].sort((a, b) => a.name.localeCompare(b.name));
  return (
    <TargetList
      title="Calendar"
      icon="calendar"
      create={{ label: 'New', run: (button) => openMenu(button, newEntries, { align: 'end' }) }}
      sections={[{ title: null, targets: views }]}
    >
      {all.length > 0 && (
        <section>
          <h2 class="phone-section-head">Calendars</h2>
          {all.map((calendar) => (
            <CalendarRow key={calendar.name} {...calendar} hidden={hidden} />
          ))}
        </section>
      )}
      <section>
        <h2 class="phone-section-head">Sources</h2>
        {sourceRows.map(([key, label, icon]) => (
          <ToggleRow
            key={key}
            icon={icon}
            label={label}
            checked={sources[key] === true}
            onChange={(isOn) => change((page) => page.setCalendarSources({ [key]: isOn }))}
          />
        ))}
      </section>
    </TargetList>
  );
}
