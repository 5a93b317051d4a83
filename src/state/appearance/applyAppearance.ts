import { effect } from '@preact/signals';
import { newElement } from '../../shared/html/newElement';
import { patchPreferences, preferences } from '../settings/preferences';
import type { Preferences } from '../settings/preferenceTable';
import { appearanceDom } from './appearance';

let style: HTMLStyleElement | undefined;

/** Applies the settings to the page's look. */
function applyAppearance(settings: Preferences): void {
  const { attrs, props } = appearanceDom(settings);
  const root = document.documentElement;
  for (const [name, value] of Object.entries(attrs)) {
    if (value === null) root.removeAttribute(name);
    else root.setAttribute(name, value);
  }
  // A property set on the element itself would win over the rule.
  for (const name of Object.keys(props)) root.style.removeProperty(name);
  const properties = Object.entries(props).map(([name, value]) => `  ${name}: ${value};`);
  const rule = [':root {', ...properties, '}', ''].join('\n');
  style ??= document.head.appendChild(newElement('style', { id: 'orvu-prefs' }));
  // The same text set again would restyle the whole page.
  if (style.textContent !== rule) style.textContent = rule;
}

/** Called once by the start-up list. */
export function startAppearance(): void {
  effect(() => applyAppearance(preferences.value));
  new MutationObserver(keepTheme).observe(document.documentElement, { attributeFilter: ['data-theme'] });
}

/** A note may hold the switch that published pages have. What it chooses is the person's setting here. */
function keepTheme(): void {
  const shown = document.documentElement.dataset.theme ?? 'system';
  const theme = (['system', 'light', 'dark'] as const).find((choice) => choice === shown);
  if (theme && theme !== preferences.peek().theme) patchPreferences({ theme });
}
