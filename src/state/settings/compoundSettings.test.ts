/*
 * Feeds raw stored settings to the functions that normalise them, and compares what comes out. Bad
 * input is dropped, clamped or turned into null, depending on the setting, and does not throw.
 * Where a list has a limit, the tests go past it to show which entries survive.
 */
import { expect, test } from 'vitest';
import { normalisePomodoroPreset, normalisePomodoroTimer, userPomodoroPresets } from './focusTimerSettings';
import { normalisePreferences } from './normalisePreferences';
import { type RibbonAction, ribbonActions } from './ribbonSettings';
import { normaliseTaskMatrix } from './taskMatrixSettings';
import { normaliseSavedTaskViews, normaliseTaskViewSettings, rememberViewSettings } from './taskViewSettings';

const actions = (...ids: readonly RibbonAction[]) => ids.map((id) => ({ kind: 'action', id }) as const);
const ribbonOf = (stored: Record<string, unknown>) => normalisePreferences(stored).ribbonItems;

/**
 * Its order matters as well: this exact list, stored without a ribbonRevision, is taken for the
 * untouched old default and replaced.
 */
const oldRibbon = actions('files', 'tasks', 'daily', 'calendar', 'canvas', 'terminal', 'recents', 'search');

// ribbonOffered tells a new action from a removed one. Email is missing from it in the third case
// and so is added, while an empty ribbon stays empty when every action was offered before. Among
// the bad items, "constructor" is a name that plain objects inherit, so a careless lookup by id
// would accept it.
test.each([
  [
    'the old default becomes the new one',
    { ribbonItems: oldRibbon, ribbonOffered: ribbonActions },
    actions(...ribbonActions),
  ],
  ['chosen again, it stays', { ribbonItems: oldRibbon, ribbonOffered: ribbonActions, ribbonRevision: 2 }, oldRibbon],
  [
    'an action that is new comes in at its place',
    { ribbonItems: actions('search', 'calendar'), ribbonOffered: ribbonActions.filter((id) => id !== 'email') },
    actions('search', 'calendar', 'email'),
  ],
  ['a removed action stays away', { ribbonItems: [], ribbonOffered: ribbonActions }, []],
  [
    'bad items are left out',
    {
      ribbonOffered: ribbonActions,
      ribbonItems: [
        { kind: 'path', path: '/etc', icon: 'x', label: 'x' },
        { kind: 'path', path: 'a/../../b', icon: 'x', label: 'x' },
        { kind: 'path', path: 'a.md', icon: 'x', label: ' ' },
        { kind: 'path', path: 'a.md', icon: 'x', label: 'A' },
        { kind: 'action', id: 'constructor' },
        ...actions('files', 'files'),
      ],
    },
    [{ kind: 'path', path: 'a.md', icon: 'x', label: 'A' }, ...actions('files')],
  ],
])('ribbon: %s', (_, stored, expected) => expect(ribbonOf(stored)).toEqual(expected));

test('saved task views: valid ids, each once, at most 32', () => {
  // A capital, a leading dash and a 49th character each rule an id out; 48 characters still pass.
  const ids = ['ok', 'Upper', '-dash', 'a'.repeat(48), 'a'.repeat(49), 'ok'];
  const views = normaliseSavedTaskViews(
    ids.map((id, index) => ({ id, name: ` ${index} `, hue: -10, columns: ['due', 'due'] })),
    [],
  );
  // Each name is the index of its entry, trimmed. So "0" shows that the first "ok" wins over the
  // one at index 5. The hue -10 wraps round to 350.
  expect(views.map(({ id, name, hue, columns }) => ({ id, name, hue, columns }))).toEqual([
    { id: 'ok', name: '0', hue: 350, columns: ['due'] },
    { id: 'a'.repeat(48), name: '3', hue: 350, columns: ['due'] },
  ]);
  const many = Array.from({ length: 40 }, (_, index) => ({ id: `v${index}`, name: 'x' }));
  expect(normaliseSavedTaskViews(many, [])).toHaveLength(32);
});

test('settings of the task lists used last are kept', () => {
  // Of 70 entries used at 0 to 69, the 64 newest stay, so 0 to 5 go and saved:6 is the oldest
  // left.
  const stored = Object.fromEntries(Array.from({ length: 70 }, (_, index) => [`saved:${index}`, { lastUsed: index }]));
  const kept = normaliseTaskViewSettings(stored);
  expect(Object.keys(kept)).toHaveLength(64);
  expect(kept).not.toHaveProperty('saved:5');

  const oldest = normaliseTaskViewSettings({ today: {} }).today;
  // The map is full already, so adding "today" pushes out saved:6. The new entry itself stays,
  // though it was made from settings with no lastUsed.
  const next = oldest && rememberViewSettings(kept, 'today', oldest);
  expect(next).toHaveProperty('today');
  expect(next).not.toHaveProperty('saved:6');
  expect(Object.keys(next ?? {})).toHaveLength(64);
});

test('the task matrix keeps to its bounds', () => {
  // topRungUrgent isn't stored in either case: it comes out false with one important rung and true
  // with three.
  expect(normaliseTaskMatrix({ importantRungs: 1, urgentWithinDays: 20 })).toMatchObject({
    importantRungs: 1,
    topRungUrgent: false,
    urgentWithinDays: 14,
  });
  expect(normaliseTaskMatrix({ importantRungs: 2.5 })).toMatchObject({ importantRungs: 3, topRungUrgent: true });
});

test('timer presets: lengths are kept in bounds, none is guessed, built-in ones are not replaced', () => {
  // Only focusMin is out of bounds, and 120 comes down to 90.
  const lengths = { focusMin: 120, shortMin: 5, longMin: 15, longEvery: 4 };
  expect(normalisePomodoroPreset({ id: 'a', name: ' A ', ...lengths })).toEqual({
    ...lengths,
    id: 'a',
    name: 'A',
    focusMin: 90,
  });
  // A length that is too big is clamped, but a missing one makes the whole preset null.
  expect(normalisePomodoroPreset({ id: 'a', name: 'A', ...lengths, longMin: undefined })).toBeNull();
  expect(userPomodoroPresets([{ id: 'classic', name: 'Mine', ...lengths }])).toEqual([]);
});

test('a stored timer goes on only when it says until when it runs', () => {
  // The same endsAt is given to both states: a running timer can't do without it, and a paused one
  // loses it.
  const timer = { phase: 'focus', remainingMs: 1, durationMs: 2, cycle: 0, endsAt: 5 };
  expect(normalisePomodoroTimer({ ...timer, status: 'running' })?.endsAt).toBe(5);
  expect(normalisePomodoroTimer({ ...timer, status: 'running', endsAt: undefined })).toBeNull();
  expect(normalisePomodoroTimer({ ...timer, status: 'paused' })?.endsAt).toBeNull();
});
