import { effect } from '@preact/signals';
import { preferences } from '../settings/preferences';
import type { Preferences } from '../settings/preferenceTable';
import { appearanceDom } from './appearance';

/** What the page has of the settings from its first moment on. */
const firstAttributes = ['data-theme', 'data-motion', 'data-orvu-chart-palette'];
const firstProperties = [
  '--orvu-accent-h',
  '--orvu-ui-zoom',
  '--orvu-prose-zoom',
  '--orvu-font-prose',
  '--orvu-base-col-max',
];

let firstStyle: HTMLStyleElement | undefined;
let fullStyle: HTMLStyleElement | undefined;

/** Holds the whole look. It stands after the one of `applyRootAppearance` and so wins over it. */
export function preferenceStyleElement(): HTMLStyleElement {
  fullStyle ??= addStyleElement();
  return fullStyle;
}

/** Applies the few settings that matter from the start. */
export function applyRootAppearance(settings: Preferences): void {
  const { attrs, props } = appearanceDom(settings);
  firstStyle ??= addStyleElement();
  setAttributes(Object.entries(attrs).filter(([name]) => firstAttributes.includes(name)));
  setRootRule(
    firstStyle,
    Object.entries(props).filter(([name]) => firstProperties.includes(name)),
  );
}

/** Applies the whole look. */
export function applyAppearance(settings: Preferences): void {
  const { attrs, props } = appearanceDom(settings);
  setAttributes(Object.entries(attrs));
  // A property set on the element itself would win over the rule.
  for (const name of Object.keys(props)) document.documentElement.style.removeProperty(name);
  setRootRule(preferenceStyleElement(), Object.entries(props));
}

/** Called once by the start-up list. The whole look comes with the first change of any setting and follows every one. */
export function startAppearance(): void {
  let hasChanged = false;
  effect(() => {
    const settings = preferences.value;
    applyRootAppearance(settings);
    if (hasChanged) applyAppearance(settings);
    hasChanged = true;
  });
}

function addStyleElement(): HTMLStyleElement {
  const style = document.createElement('style');
  style.id = 'orvu-prefs';
  document.head.append(style);
  return style;
}

function setAttributes(attributes: readonly (readonly [name: string, value: string | null])[]): void {
  const root = document.documentElement;
  for (const [name, value] of attributes) {
    if (value === null) root.removeAttribute(name);
    else root.setAttribute(name, value);
  }
}

function setRootRule(style: HTMLStyleElement, properties: readonly (readonly [name: string, value: string])[]): void {
  const rule = [':root {', ...properties.map(([name, value]) => `  ${name}: ${value};`), '}', ''].join('\n');
  // The same text set again would restyle the whole page.
  if (style.textContent !== rule) style.textContent = rule;
}
