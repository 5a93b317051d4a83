/*
 * Checks how settings reach the page: first as the plain result of `appearanceDom`, then as
 * properties, attributes and links in the real document. The later tests share that document and
 * the preferences, and nothing here resets them, so a test begins with what the one before it has
 * left.
 */
import '../../design/tokens.css';
import { expect, test, vi } from 'vitest';
import { host } from '../../../tests/support/pageHost';
import { fanOutWatchEvents } from '../../bridge/vaultChanges';
import { setVaultSettings } from '../../bridge/vaultSettings';
import { patchPreferences, preferences } from '../settings/preferences';
import { defaultPreferences } from '../settings/preferenceTable';
import { appearanceDom } from './appearance';
import { startAppearance } from './applyAppearance';
import { startTextScale } from './textScale';
import { startVaultTheme } from './vaultTheme';

setVaultSettings(host.initOptions());

const first = 'oklch(0.720 0.1400 25)';
const second = 'oklch(0.800 0.1200 45)';
const none = 'transparent';

// There are three places for colours but two default colours, so the last one fills the third
// place too. The opacity is rounded to four decimals: 0.123456 gives 0.1235.
test.each([
  ['a gradient goes from colour to colour', {}, [first, second, second], '0.4'],
  ['a tint is one colour', { backgroundMode: 'tint' }, [first, first, first], '0.4'],
  ['no background has no colour', { backgroundMode: 'none' }, [none, none, none], '0'],
  ['no colours, no background', { backgroundStops: [], backgroundOpacity: 0.123456 }, [none, none, none], '0.1235'],
] as const)('%s', (_, settings, stops, opacity) => {
  const { props } = appearanceDom({ ...defaultPreferences, ...settings });
  expect([1, 2, 3].map((place) => props[`--orvu-bg-stop-${place}`])).toEqual(stops);
  expect(props['--orvu-bg-opacity']).toBe(opacity);
});

test('the page looks as the settings say, from the start and after each change', () => {
  const root = document.documentElement;
  const property = (name: string) => getComputedStyle(root).getPropertyValue(name);
  startAppearance();
  expect([property('--orvu-accent-h'), property('--orvu-bg-stop-1'), root.dataset.shell]).toEqual([
    '25',
    first,
    'floating',
  ]);

  // A value set on the root by hand must give way to the next change of the settings. The
  // background keeps its first colour, as it doesn't follow the accent's hue.
  root.style.setProperty('--orvu-accent-h', '1');
  patchPreferences({ accentHue: 200, theme: 'dark' });
  expect([property('--orvu-accent-h'), property('--orvu-bg-stop-1'), root.dataset.shell]).toEqual([
    '200',
    first,
    'floating',
  ]);
  expect(root.dataset.theme).toBe('dark');

  // The system's theme is expressed by having no `data-theme` at all. After several changes there
  // must still be a single `#orvu-prefs` element.
  patchPreferences({ theme: 'system', backgroundMode: 'none' });
  expect([property('--orvu-bg-stop-1'), root.dataset.theme]).toEqual([none, undefined]);
  expect(document.querySelectorAll('#orvu-prefs')).toHaveLength(1);
});

test('a theme that a switch in a note has chosen is the setting', async () => {
  // Dark comes first because the test before ended with "system", so each step is a real change.
  // Nothing is started here: the page still listens from `startAppearance` above.
  for (const theme of ['dark', 'system'] as const) {
    if (theme === 'system') document.documentElement.removeAttribute('data-theme');
    else document.documentElement.setAttribute('data-theme', theme);
    // The setting follows the attribute with a delay, hence the poll.
    await expect.poll(() => preferences.value.theme).toBe(theme);
  }
});

test('rows grow with the text that the phone enlarges', () => {
  // Kept before the spy takes its place, or the mock would call itself without end.
  const measure = CanvasRenderingContext2D.prototype.measureText;
  vi.spyOn(CanvasRenderingContext2D.prototype, 'measureText').mockImplementation(function (
    this: CanvasRenderingContext2D,
    text,
  ) {
    // A canvas that measures 1.5 times too narrow looks the same as a page whose text the phone
    // has enlarged by 1.5.
    return { ...measure.call(this, text), width: measure.call(this, text).width / 1.5 };
  });
  startTextScale();
  expect(getComputedStyle(document.documentElement).getPropertyValue('--orvu-row-table')).toBe('51px');
});

test('a theme of the vault is loaded, loaded again when its file changes, and taken away', () => {
  const address = () => document.querySelector<HTMLLinkElement>('#orvu-vault-theme')?.href;
  startVaultTheme();
  expect(address()).toBeUndefined();
  patchPreferences({ themeCss: 'moss.css' });
  expect(address()).toMatch(/\/vault\/design\/themes\/moss\.css\?v=\d+$/);
  const link = document.querySelector<HTMLLinkElement>('#orvu-vault-theme');
  // Without its address the link can only match again if the change of the file has set it anew.
  link?.removeAttribute('href');
  fanOutWatchEvents([{ path: 'design/themes/moss.css', kind: 'modify' }]);
  expect(address()).toMatch(/moss\.css/);
  patchPreferences({ themeCss: null });
  expect(address()).toBeUndefined();
});
