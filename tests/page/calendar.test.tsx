import '../../src/design/sheets/app.css';
import { render } from 'preact';
import { afterEach, beforeAll, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { refreshTree } from '../../src/bridge/vaultTree';
import { loadSyncStatus } from '../../src/calendar/calendarSync';
import { createNoteForOccurrence } from '../../src/calendar/createEvent';
import { DailyStrip } from '../../src/components/noteHeader/DailyStrip';
import { todayIso } from '../../src/shared/dates/days';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { patchPreferences } from '../../src/state/settings/preferences';
import { spaces } from '../../src/state/sharing/sharedFolders';
import { startPage } from '../support/testPage';
import { withoutPause } from '../support/withoutPause';

interface Point {
  readonly x: number;
  readonly y: number;
}

const eventPath = 'calendar/Swim.md';
const eventText = (start: string, end: string) =>
  `---\r\n# mine\r\nstart: ${start}\r\nend: ${end}\r\nall_day: ${start.length === 10}\r\nplace:   'x'\r\n---\r\nText`;

beforeAll(startPage);
beforeEach(() => {
  host.reset();
  dismissToast();
  for (const folder of ['calendar', 'daily', 'notes']) if (host.files.exists(folder)) host.files.remove(folder);
  patchPreferences({ weekStart: 'monday' });
});
afterEach(() => vi.useRealTimers());

function find(selector: string): HTMLElement {
  const element = document.querySelector<HTMLElement>(selector);
  if (!element) throw new Error(`No ${selector}`);
  return element;
}

const texts = (selector: string) => [...document.querySelectorAll(selector)].map(({ textContent }) => textContent);
const button = (name: string) => page.getByRole('button', { name, exact: true });
/** An item, which also says when it is. */
const item = (title: string) => page.getByRole('button', { name: new RegExp(`^${title}, `) });

async function show(view: string, anchor: string, files: Readonly<Record<string, string>> = {}): Promise<void> {
  for (const [path, text] of Object.entries(files)) host.files.write(path, text);
  refreshTree();
  orvuContent.mount({ path: view, surface: 'calendar', editable: true, anchor });
  await expect.element(button('Sources')).toBeVisible();
}

function middle(selector: string): Point {
  const { x, y, width, height } = find(selector).getBoundingClientRect();
  return { x: x + width / 2, y: y + height / 2 };
}

function hourOf(day: string, hour: number): Point {
  const { x, y, width } = find(`.orvu-cal-col[data-cal-day="${day}"]`).getBoundingClientRect();
  return { x: x + width / 2, y: y + hour * 48 };
}

async function touch(type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: Point[]): Promise<void> {
  const { left = 0, top = 0 } = window.frameElement?.getBoundingClientRect() ?? {};
  await cdp().send('Input.dispatchTouchEvent', {
    type,
    touchPoints: points.map(({ x, y }) => ({ x: x + left, y: y + top })),
  });
}

/** A finger; it rests first unless told not to. */
async function drag(from: Point, to: Point, rests = true): Promise<void> {
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
  const gesture = async () => {
    await touch('touchStart', from);
    if (rests) await expect.poll(() => document.querySelector('[data-held]')).not.toBeNull();
    for (const part of [0.5, 1])
      await touch('touchMove', { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part });
    await touch('touchEnd');
  };
  await (rests ? gesture() : withoutPause(gesture));
}

const undo = () => currentToast.peek()?.action?.run();

describe.each(['America/Los_Angeles', 'Pacific/Auckland'])('in %s', (timezoneId) => {
  beforeEach(async () => {
    await cdp().send('Emulation.setTimezoneOverride', { timezoneId });
    return () => cdp().send('Emulation.setTimezoneOverride', { timezoneId: '' });
  });

  test.each([
    [
      'into summer time',
      'monday',
      '2026-03-07T02:30',
      '2026-03-07T03:30',
      '2026-03-08',
      '2026-03-08T02:30',
      '2026-03-08T03:30',
    ],
    [
      'over midnight, as clocks change',
      'sunday',
      '2026-09-25T23:00',
      '2026-09-26T02:30',
      '2026-09-26',
      '2026-09-26T23:00',
      '2026-09-27T02:30',
    ],
    ['onto a leap day', 'sunday', '2028-02-27', '2028-02-28', '2028-02-29', '2028-02-29', '2028-03-01'],
    [
      'of several weeks, out of summer time',
      'monday',
      '2026-10-07',
      '2026-10-28',
      '2026-10-13',
      '2026-10-13',
      '2026-11-03',
    ],
  ] as const)(
    'an event moves %s, and Undo gives every byte back',
    async (_, weekStart, start, end, drop, newStart, newEnd) => {
      patchPreferences({ weekStart });
      const day = start.slice(0, 10);
      await show('month', day, { [eventPath]: eventText(start, end) });
      expect(texts('.orvu-cal-weekdays > *')[0]).toBe(weekStart === 'monday' ? 'Mon' : 'Sun');
      const from = { x: middle(`[data-cal-day="${day}"]`).x, y: middle('.orvu-cal-item').y };
      await drag(from, middle(`[data-cal-day="${drop}"]`));
      await expect.poll(() => host.files.read(eventPath)).toBe(eventText(newStart, newEnd));
      undo();
      expect(host.files.read(eventPath)).toBe(eventText(start, end));
    },
  );

  test('"n" makes an event at the next half hour of the local day', async () => {
    vi.setSystemTime(new Date(2026, 2, 8, 23, 40));
    await show('week', '2020-01-01');
    find('.orvu-cal-pane').focus();
    await userEvent.keyboard('n');
    await expect.element(page.getByText('Sunday, 8 March · 23:00–23:59')).toBeVisible();
    await expect.element(page.getByLabelText('Event title')).toHaveFocus();
    await userEvent.keyboard('Tea: at Anna{Enter}');
    expect(host.files.read('calendar/local/tea-at-anna-2026-03-08.md')).toBe(
      '---\ntitle: "Tea: at Anna"\nstart: 2026-03-08T23:00\nend: 2026-03-08T23:59\nall_day: false\ntags:\n  - event\n---\n',
    );
    await expect.poll(() => texts('.orvu-cal-col .orvu-cal-label, .orvu-cal-ghost')).toEqual(['Tea: at Anna']);
  });
});

test('a finger moves, stretches and draws in the hours, and scrolls when it does not rest', async () => {
  await show('3days', '2026-03-02', { [eventPath]: eventText('2026-03-02T09:00', '2026-03-02T10:00') });
  await drag(hourOf('2026-03-02', 9.25), hourOf('2026-03-03', 11));
  await expect.poll(() => host.files.read(eventPath)).toBe(eventText('2026-03-03T10:45', '2026-03-03T11:45'));
  await expect.poll(() => texts('.orvu-cal-item time')).toEqual(['10:45–11:45']);
  await drag(middle('.orvu-cal-resize'), hourOf('2026-03-03', 8), false);
  expect(host.files.read(eventPath)).toBe(eventText('2026-03-03T10:45', '2026-03-03T11:45'));
  await drag(middle('.orvu-cal-resize'), hourOf('2026-03-03', 8));
  await expect.poll(() => host.files.read(eventPath)).toBe(eventText('2026-03-03T10:45', '2026-03-03T11:00'));
  expect(host.events.all.filter(({ name }) => name === 'navigate')).toEqual([]);

  await drag(hourOf('2026-03-04', 12), hourOf('2026-03-04', 10));
  await expect.element(page.getByText('Wednesday, 4 March · 10:00–12:15')).toBeVisible();
  host.fail('write', 'disk full');
  await page.getByLabelText('Event title').fill('Tea');
  await button('Create').click();
  expect(currentToast.peek()).toMatchObject({ text: 'Could not create the event: disk full', tone: 'error' });
  await expect.element(page.getByLabelText('Event title')).toHaveValue('Tea');
  await button('Cancel').click();
  await expect.poll(() => texts('.orvu-cal-ghost')).toEqual([]);

  await drag(hourOf('2026-03-04', 15), hourOf('2026-03-04', 9), false);
  await expect.poll(() => find('.orvu-cal-hours').scrollTop).toBeGreaterThan(7 * 48);
});

test('a finger that rests on an empty place begins an event there, and one that taps does not', async () => {
  await show('3days', '2026-03-02', {});
  const place = hourOf('2026-03-04', 10.2);
  await drag(place, place, false);
  expect(texts('.orvu-cal-ghost')).toEqual([]);
  await drag(place, place);
  await expect.element(page.getByText('Wednesday, 4 March · 10:00–11:00')).toBeVisible();
  await button('Cancel').click();
  await show('month', '2026-03-02', {});
  const cell = middle('.orvu-cal-list[data-cal-day="2026-03-05"]');
  await drag(cell, cell);
  await expect.element(page.getByText(/^Thursday, 5 March/)).toBeVisible();
  await button('Cancel').click();
  // Chromium gives a press beside the number to that.
  const { right, bottom } = find('[aria-label="Friday, 6 March 2026"]').getBoundingClientRect();
  const beside = { x: right + 3, y: bottom - 4 };
  await drag(beside, beside);
  await expect.element(page.getByText(/^Friday, 6 March · /)).toBeVisible();
  expect(host.files.exists('daily/2026-03-06.md')).toBe(false);
  await button('Cancel').click();
});

test.each(['ltr', 'rtl'])(
  "in a phone's month a click on a task's ring opens the task, on a screen that runs %s",
  async (dir) => {
    document.documentElement.dir = dir;
    onTestFinished(() => document.documentElement.removeAttribute('dir'));
    await show('month', '2026-03-02', { 'notes/Dig.md': '---\ntype: task\ndue: 2026-03-03\n---\n' });
    const opened = host.events.next('navigate');
    const [chip, ring] = [find('.orvu-cal-item'), middle('.orvu-cal-item > .orvu-task-status')];
    const { left, top } = chip.getBoundingClientRect();
    await userEvent.click(chip, { position: { x: ring.x - left, y: ring.y - top } });
    expect(await opened).toMatchObject({ target: 'notes/Dig.md' });
  },
);

test('a task keeps its time when it moves; a refused move or Undo is told', async () => {
  const task = (due: string) => `---\ntype: task\ndue: ${due}\n---\n`;
  await show('2weeks', '2026-03-02', { 'notes/Dig.md': task('2026-03-03T08:15') });
  const carry = () => userEvent.dragAndDrop(find('.orvu-cal-label'), find('.orvu-cal-list[data-cal-day="2026-03-12"]'));
  host.fail('setDateProp', 'locked');
  await carry();
  expect(currentToast.peek()).toMatchObject({ text: 'Could not move Dig: locked', tone: 'error' });
  await carry();
  expect(host.files.read('notes/Dig.md')).toBe(task('2026-03-12T08:15'));
  host.fail('setDateProp', 'gone');
  undo();
  expect(currentToast.peek()).toMatchObject({ text: 'Could not move Dig: gone', tone: 'error' });
});

test('an event without an end is moved with the length it is drawn with, and not past midnight', async () => {
  const open = (start: string) => `---\nstart: ${start}\n---\n`;
  const files = { 'calendar/Early.md': open('2026-03-03T09:00'), 'calendar/Late.md': open('2026-03-03T23:30') };
  await show('2weeks', '2026-03-02', files);
  for (const name of ['Early', 'Late']) {
    await userEvent.dragAndDrop(item(name), find('.orvu-cal-list[data-cal-day="2026-03-12"]'));
  }
  expect(Object.keys(files).map((path) => host.files.read(path))).toEqual([
    '---\nstart: 2026-03-12T09:00\nend: 2026-03-12T09:50\n---\n',
    '---\nstart: 2026-03-12T23:30\nend: 2026-03-12T23:59\n---\n',
  ]);
  await button('Undo').click();
  expect(host.files.read('calendar/Late.md')).toBe(open('2026-03-03T23:30'));
});

test('"Today" scrolls back to the month in a year that shows it already', async () => {
  vi.setSystemTime(new Date(2031, 10, 5, 8));
  dispatchEvent(new Event('focus'));
  onTestFinished(() => void dispatchEvent(new Event('focus')));
  await show('year', '2031-11-05');
  const isSeen = () => {
    const [month, list] = ['.orvu-cal-mini-day.is-today', '.orvu-cal-year'].map((part) =>
      find(part).getBoundingClientRect(),
    );
    return month && list && month.top > list.top && month.bottom < list.bottom;
  };
  await expect.poll(isSeen).toBe(true);
  find('.orvu-cal-year').scrollTop = 0;
  expect(isSeen()).toBe(false);
  await button('Today').click();
  await expect.poll(isSeen).toBe(true);
});

test('the calendar comes back in the view that it was left in, unless the host names another', async () => {
  await show('month', '2026-03-02');
  await page.getByLabelText('Calendar range').selectOptions('week');
  const view = orvuContent.viewState();
  orvuContent.mount({ path: 'month', surface: 'calendar', editable: true, view });
  await expect.element(page.getByLabelText('Calendar range')).toHaveValue('week');
  orvuContent.mount({ path: 'year', surface: 'calendar', editable: true, view });
  await expect.element(page.getByLabelText('Calendar range')).toHaveValue('year');
});

test('the form of a new event goes with its calendar', async () => {
  await show('week', '2026-03-02');
  find('.orvu-cal-pane').focus();
  await userEvent.keyboard('n');
  await expect.element(page.getByLabelText('Event title')).toBeVisible();
  await show('month', '2026-03-02');
  await expect.element(page.getByLabelText('Event title')).not.toBeInTheDocument();
});

test('whoever looks at one day makes an event there', async () => {
  await show('day', '2026-03-04');
  find('.orvu-cal-pane').focus();
  await userEvent.keyboard('n');
  await expect.element(page.getByText(/^Wednesday, 4 March · /)).toBeVisible();
  await button('Cancel').click();
});

test('a half-typed event outlasts another app, and a tap beside it', async () => {
  await show('week', '2026-03-02');
  const title = page.getByLabelText('Event title');
  const open = async () => {
    find('.orvu-cal-pane').focus();
    await userEvent.keyboard('n');
    await expect.element(title).toHaveFocus();
  };
  await open();
  await title.fill('Tea');
  window.dispatchEvent(new Event('blur'));
  await expect.element(title).toHaveFocus();
  document.body.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }));
  await expect.element(title).not.toBeInTheDocument();
  await open();
  await expect.element(title).toHaveValue('Tea');
  await button('Cancel').click();
  await open();
  await expect.element(title).toHaveValue('');
});

test('impossible dates leave the rest standing', async () => {
  const item = { kind: 'event', allDay: true, readonly: false, linked: false };
  host.answer('calendarItems', () => [
    { ...item, path: 'No day.md', startDay: 'soon', endDay: 'soon' },
    { ...item, path: 'Backwards.md', startDay: '2026-03-04', endDay: '2026-02-01' },
  ]);
  await show('month', '2026-02-30', { 'notes/a.md': '' });
  expect(texts('.orvu-cal-title, [data-cal-day="2026-03-04"] .orvu-cal-label')).toEqual(['March 2026', 'Backwards']);
});

test('a full day leads to the agenda, the year counts it, and the journal grows', async () => {
  const notes = [1, 2, 3, 4, 5].map((number) => [`notes/${number}.md`, '---\nread: 2026-03-10\n---\n']);
  await show('month', '2026-03-01', { ...Object.fromEntries(notes), 'daily/2026-03-10.md': 'It **rained**.' });
  await button('2 more, Tuesday, 10 March').click();
  await expect.poll(() => texts('.orvu-cal-agenda .orvu-cal-label')).toHaveLength(6);
  expect(orvuContent.dismissOverlay()).toBe(true);
  await expect.element(button('2 more, Tuesday, 10 March')).toBeVisible();
  expect(orvuContent.dismissOverlay()).toBe(false);
  find('.orvu-cal-pane').focus();
  await userEvent.keyboard('Y');
  expect(find('[title="2026-03-10 · 6 items"]').querySelectorAll('[data-kind="note"]')).toHaveLength(3);
  await userEvent.keyboard('j');
  expect(texts('.orvu-cal-journal-note strong')).toEqual(['rained']);
  find('.orvu-cal-journal').scrollTop = 100_000;
  await expect.poll(() => texts('.orvu-cal-journal-title').length).toBe(28);
});

test('a system event gives way to its note, and a hidden calendar hides both', async () => {
  const choir = (day: string) => ({
    id: day,
    uid: 'u',
    occurrence: day,
    title: 'Choir',
    start: `${day}T19:00`,
    end: `${day}T20:00`,
    calendar: 'Song',
    calendarId: 's',
  });
  const file = {
    calendars: [{ id: 's', title: 'Song', color: 'red' }],
    events: [choir('2026-03-02'), choir('2026-03-09')],
  };
  host.files.write('.orvu/system-calendars.json', JSON.stringify(file));
  onTestFinished(() => orvuContent.setCalendarHidden([]));
  await loadSyncStatus();
  await show('agenda', '2026-03-01');
  await item('Choir').first().click();
  await expect.element(page.getByText('Song · read-only')).toBeVisible();
  await button('Create note').click();
  expect(host.files.read('calendar/song/choir-2026-03-02.md')).toContain('event_uid: u@2026-03-02\ncalendar: Song\n');
  await expect.element(button('Synced just now')).toBeVisible();
  expect([...document.querySelectorAll<HTMLElement>('.orvu-cal-item[data-color]')].map(({ title }) => title)).toEqual([
    'calendar/song/choir-2026-03-02.md',
    'Choir',
  ]);
  // A note that was renamed since still stands for its event, and is no reason to write another.
  const note = 'calendar/song/choir-2026-03-02.md';
  host.files.write(note, host.files.read(note).replace('title: Choir', 'title: Singing'));
  await expect.poll(() => texts('.orvu-cal-item .orvu-cal-label')).toEqual(['Singing', 'Choir']);
  orvuContent.setCalendarSources('{"events": false}');
  onTestFinished(() => orvuContent.setCalendarSources('{"events": true}'));
  await expect.poll(() => texts('.orvu-cal-item .orvu-cal-label')).toEqual(['Singing', 'Choir']);
  const [first] = file.events;
  const opened = host.events.next('navigate');
  expect(
    first && createNoteForOccurrence({ ...first, allDay: false, location: '', url: '', notes: '', writable: false }),
  ).toBe(note);
  expect(await opened).toMatchObject({ target: note });

  orvuContent.setCalendarHidden('["Song", "Song"]');
  await expect.element(page.getByText('Nothing dated')).toBeVisible();
  expect(() => orvuContent.setCalendarHidden([1])).toThrow('expected an array of calendar names');
  const listed = () => JSON.parse(orvuContent.explorerSnapshot()).calendar;
  expect(listed()).toMatchObject({ hidden: ['Song'], calendars: [] });
  spaces.value = [{ vault_id: 'v', prefix: 'calendar/song', name: 'Song', role: 'owner', joined_at: '' }];
  expect(listed().calendars).toMatchObject([{ name: 'Song', shared: true }]);
  spaces.value = [];
  await expect.element(button('Sources')).toHaveAttribute('aria-pressed', 'true');
  await button('Sources').click();
  await page.getByRole('menu').getByText('Song', { exact: true }).click();
  await expect.poll(() => texts('.orvu-cal-item .orvu-cal-label')).toEqual(['Singing', 'Choir']);
});

test('the host makes calendars and switches sources', async () => {
  await show('agenda', '2026-03-01', { 'calendar/work/a.md': eventText('2026-03-02', '2026-03-02') });
  expect(orvuContent.createCalendarFolder('Été 2024!')).toBe('calendar/ete-2024');
  expect(() => orvuContent.createCalendarFolder('ete 2024')).toThrow('A calendar called “ete-2024” already exists.');
  expect(() => orvuContent.createCalendarFolder(' ')).toThrow('Give the calendar a name.');
  expect(JSON.parse(orvuContent.explorerSnapshot()).calendar.calendars).toEqual([
    { name: 'work', folder: 'calendar/work', shared: false, members: [] },
  ]);
  const folders = ['学校', 'Работа 1', '旅行 1', 'Work 仕事', 'Straße'].map((name) =>
    orvuContent.createCalendarFolder(name),
  );
  expect(folders).toEqual(['学校', 'Работа 1', '旅行 1', 'Work 仕事', 'Straße'].map((name) => `calendar/${name}`));
  orvuContent.setCalendarSources('{"events": false, "system": false}');
  onTestFinished(() => orvuContent.setCalendarSources('{"events": true, "system": true}'));
  await expect.element(page.getByText('Nothing dated')).toBeVisible();
  await button('Sources').click();
  await page.getByRole('menu').getByText('Events', { exact: true }).click();
  await expect.poll(() => texts('.orvu-cal-label')).toEqual(['a']);
});

test('a new event goes into the calendar that its folder stands for, whatever the month shows', async () => {
  const garden = eventText('2026-03-02', '2026-03-02').replace('place:', 'calendar: Garden\r\nplace:');
  await show('week', '2027-01-10', {
    'calendar/garden/a.md': garden,
    'calendar/local/b.md': '',
    'calendar/仕事/c.md': '',
  });
  orvuContent.createCalendarFolder('Choir trip');
  find('.orvu-cal-pane').focus();
  await userEvent.keyboard('n');
  const calendar = page.getByLabelText('Calendar', { exact: true });
  await expect.element(calendar).toBeVisible();
  expect(texts('[aria-label="Calendar"] option')).toEqual(['No calendar', 'Choir trip', 'Garden', '仕事']);
  await calendar.selectOptions('仕事');
  await page.getByLabelText('Event title').fill('Tea');
  await button('Create').click();
  await expect.poll(() => host.files.exists(`calendar/仕事/tea-${todayIso()}.md`)).toBe(true);
});

test('a calendar keeps its folder when that is renamed, and a new event that it hides is told of', async () => {
  await show('week', '2026-03-02', {
    'calendar/Beds/a.md': eventText('2026-03-02', '2026-03-02').replace('place:', 'calendar: Garden\r\nplace:'),
  });
  orvuContent.setCalendarHidden(['Garden']);
  find('.orvu-cal-pane').focus();
  await userEvent.keyboard('n');
  await page.getByLabelText('Calendar', { exact: true }).selectOptions('Garden');
  await page.getByLabelText('Event title').fill('Dig');
  await button('Create').click();
  expect(host.files.exists(`calendar/Beds/dig-${todayIso()}.md`)).toBe(true);
  expect(texts('.orvu-cal-label')).not.toContain('Dig');
  undo();
  await expect.poll(() => texts('.orvu-cal-label')).toContain('Dig');
});

test('an event that ends at midnight has nothing of the next day, and may end so again', async () => {
  const evening = eventText('2026-03-02T22:00', '2026-03-03T00:00');
  await show('agenda', '2026-03-01', { [eventPath]: evening });
  expect(texts('.orvu-cal-agenda-day > header > span')[0]).toBe('Mon · 2026-03-02');
  expect(texts('.orvu-cal-agenda-day > header > span')).not.toContain('Tue · 2026-03-03');
  await show('3days', '2026-03-02');
  expect(texts('.orvu-cal-col .orvu-cal-item time')).toEqual(['22:00–00:00']);
  find('.orvu-cal-hours').scrollTop = 10_000;
  await drag(hourOf('2026-03-02', 22.5), hourOf('2026-03-03', 22.5));
  await expect.poll(() => host.files.read(eventPath)).toBe(eventText('2026-03-03T22:00', '2026-03-04T00:00'));
});

test('an event that is carried past the end of its day stops at a quarter of an hour', async () => {
  await show('3days', '2026-03-02', { [eventPath]: eventText('2026-03-02T20:00', '2026-03-02T22:00') });
  find('.orvu-cal-hours').scrollTop = 10_000;
  await drag(hourOf('2026-03-02', 20.5), hourOf('2026-03-02', 23.5));
  await expect.poll(() => host.files.read(eventPath)).toBe(eventText('2026-03-02T21:45', '2026-03-02T23:45'));
});

test('the journal shows daily notes whatever the sources say, and as they are now', async () => {
  await show('journal', '2026-03-10', { 'daily/2026-03-10.md': 'It **rained**.' });
  orvuContent.setCalendarSources('{"daily": false}');
  onTestFinished(() => orvuContent.setCalendarSources('{"daily": true}'));
  expect(texts('.orvu-cal-journal-note strong')).toEqual(['rained']);
  host.files.write('daily/2026-03-10.md', 'It **poured**.');
  await expect.poll(() => texts('.orvu-cal-journal-note strong')).toEqual(['poured']);
});

test('the calendar follows today until another day is chosen', async () => {
  onTestFinished(() => void dispatchEvent(new Event('focus')));
  const wakeOn = (day: number) => {
    vi.setSystemTime(new Date(2031, 4, day, 8));
    dispatchEvent(new Event('focus'));
  };
  wakeOn(1);
  await show('day', '2031-05-01');
  wakeOn(2);
  await expect.poll(() => document.querySelector('.orvu-cal-col')?.getAttribute('data-cal-day')).toBe('2031-05-02');
  await button('Next period').click();
  wakeOn(4);
  await expect.poll(() => texts('.orvu-cal-num.is-today')).toEqual([]);
  expect(find('.orvu-cal-col').dataset.calDay).toBe('2031-05-03');
});

test('a day number makes its daily note after asking, and the strip steps to the nearest others', async () => {
  patchPreferences({ dailyConfirmCreate: true });
  await show('week', '2026-03-02', { 'daily/2026-03-20.md': '', 'daily/plans.md': '' });
  await button('Wednesday, 4 March 2026').click();
  await expect.element(page.getByText('Create daily note for Wednesday, 4 March 2026?')).toBeVisible();
  const opened = host.events.next('navigate');
  await button('Create').click();
  expect(await opened).toEqual({ target: 'daily/2026-03-04.md', kind: 'note' });
  render(<DailyStrip path="daily/2026-03-04.md" />, find('#surface'));
  await expect.element(button('Tue 3 Mar')).toBeDisabled();
  const stepped = host.events.next('navigate');
  await button('Fri 20 Mar').click();
  expect(await stepped).toMatchObject({ target: 'daily/2026-03-20.md' });
});

test('the calendar of the tasks screen shows dated notes, to look at only', async () => {
  host.answer('notesInRange', (day: string) => [
    { path: 'a.md', title: 'Dig', day, key: 'due', source: 'frontmatter' },
  ]);
  orvuContent.mount({ path: 'calendar', surface: 'tasks', editable: true });
  await expect.element(item('Dig')).toBeVisible();
  expect(texts('[data-movable], button.orvu-cal-num')).toEqual([]);
});
