/*
 * Reduces the theme setting to light or dark: an explicit choice wins, and otherwise the system's
 * colour scheme decides, live.
 */
import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { preferences } from '../settings/preferences';

let systemIsDark: ReadonlySignal<boolean> | undefined;

function followSystemScheme(): ReadonlySignal<boolean> {
  const query = matchMedia('(prefers-color-scheme: dark)');
  const isDark = signal(query.matches);
  query.addEventListener('change', () => {
    isDark.value = query.matches;
  });
  return isDark;
}

/** The theme on the screen: the preference, or what the system asks for. */
export const effectiveTheme = computed((): 'light' | 'dark' => {
  const { theme } = preferences.value;
  if (theme === 'light' || theme === 'dark') return theme;
  // Made at the first need and then kept, so that later recomputations don't add another listener.
  systemIsDark ??= followSystemScheme();
  return systemIsDark.value ? 'dark' : 'light';
});
