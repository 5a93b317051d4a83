/*
 * Checks what a stored record turns into when normalisePreferences reads it. One table gives a
 * setting a single stored value and expects it kept, cleaned, clamped or replaced by the default;
 * another gives records of earlier revisions and expects their meaning kept. Between them, a test
 * pins which settings belong to the vault and that an empty record yields exactly the defaults.
 */
import { expect, test } from 'vitest';
import { normalisePreferences } from './normalisePreferences';
import { defaultPreferences, vaultPreferenceKeys } from './preferenceTable';

const stop = { h: 10, s: 0.1, l: 0.5 };

// Numbers out of range go to the nearest end (uiZoom 3 to 1.4) and hues go round the circle (-30
// to 330, while 359.5 rounds to 360, which is 0). A choice that isn't offered takes the default
// instead: 15 seconds become 10.
test.each([
  ['accentHue', -30, 330],
  ['accentHue', 720.4, 0],
  ['accentHue', 359.5, 0],
  ['accentHue', '40', 25],
  ['uiZoom', 3, 1.4],
  ['uiZoom', 1.234, 1.234],
  ['calendarHourStart', 6.5, 7],
  ['calendarHourStart', 13, 12],
  ['mailUndoSendSeconds', 15, 10],
  ['mailUndoSendSeconds', 30, 30],
  ['taskRowLines', 2, 2],
  ['taskRowLines', '2', 1],
  ['taskFolder', '  ', 'tasks'],
  ['taskFolder', '/etc', 'tasks'],
  ['taskFolder', 'a\\b', 'tasks'],
  ['taskFolder', 'a/../../b', 'tasks'],
  ['taskFolder', ' Work/To do ', 'Work/To do'],
  ['canvasFolder', '', ''],
  ['taskInlineFolder', ' {{folder}}/tasks ', '{{folder}}/tasks'],
  ['themeCss', 'moss.css', 'moss.css'],
  ['themeCss', '../moss.css', null],
  ['designSystem', '.hidden', null],
  ['backgroundStops', [], []],
  ['backgroundStops', [stop, { h: 1 }, null, stop, stop], [stop]],
  ['backgroundStops', [{ h: 370, s: 0.9, l: -1 }], [{ h: 10, s: 0.4, l: 0 }]],
  ['taskKeys', { '': 'ABC', a: 'abc', b: 'A' }, { '': 'ABC' }],
  [
    'propertiesFolds',
    { 'a.md': 'collapsed', '/b.md': 'collapsed', 'a/../b.md': 'expanded', 'c.md': 'open' },
    { 'a.md': 'collapsed' },
  ],
  ['hiddenPaths', [' *.tmp ', 'a\nb', 3, ''], ['*.tmp']],
  ['taskRowFields', ['due', 'due', 'colour'], ['due']],
  ['calendarIgnoredKeys', [' created ', 'created', ''], ['created']],
])('%s: %j becomes %j', (key, stored, expected) => {
  const record = normalisePreferences({ theme: 'dark', colour: 'red', [key]: stored });
  // One value never touches another.
  expect(record).toEqual({ ...defaultPreferences, theme: 'dark', [key]: expected });
});

test("whoever opens the vault shares what belongs to it, and all else is one person's own", () => {
  const shared =
    'basesCellEditing calendarIgnoredKeys canvasFolder chartPalette defaultTemplate designSystem mailFolder';
  const more = 'meetingsFolder taskFolder taskInlineFolder taskKeys themeCss voiceNotesFolder';
  // The keys come in table order, so they are sorted here; the expected names are not, and a new
  // shared setting has to go in at its alphabetical place.
  expect([...vaultPreferenceKeys].sort()).toEqual(`${shared} ${more}`.split(' '));
  expect(normalisePreferences({})).toEqual(defaultPreferences);
});

// A missing propertiesRevision counts as 1, so 'sidebar' is read as 'both' until the record says
// 2. The old folderHoverCard only picks the fallback for folderPeek, so a valid folderPeek wins.
test.each([
  ['a sidebar from before both places existed', { propertiesPlacement: 'sidebar' }, { propertiesPlacement: 'both' }],
  [
    'a sidebar chosen since',
    { propertiesPlacement: 'sidebar', propertiesRevision: 2 },
    { propertiesPlacement: 'sidebar' },
  ],
  ['a folder card that was switched off', { folderHoverCard: false }, { folderPeek: 'off' }],
  ['a folder card that was left on', { folderHoverCard: true }, { folderPeek: 'hover' }],
  ['a newer choice', { folderHoverCard: false, folderPeek: 'mod' }, { folderPeek: 'mod' }],
])('older files keep their meaning: %s', (_, stored, expected) => {
  expect(normalisePreferences(stored)).toMatchObject(expected);
});
