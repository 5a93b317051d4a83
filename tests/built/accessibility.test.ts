/*
 * Runs axe inside the built page, over each demo screen and then over overlays opened by taps, in
 * light and dark. The axe source has to be evaluated in the frame before the first check, and one
 * page serves all tests, so each test shows the screen it needs first. Findings come back as
 * strings and a test passes when the list is empty.
 */
import axe from 'axe-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltPage, type DemoScreen, openBuiltPage } from './builtPage';

let built: BuiltPage;
beforeAll(async () => {
  built = await openBuiltPage();
  await built.frame.evaluate(axe.source);
});
// If opening the page failed, `built` is still unset here.
afterAll(() => built?.close());

/** Roles and names that are kept although axe objects, by rule: rows and chips that hold buttons, heads without rows. */
const accepted: Readonly<Record<string, string>> = {
  'nested-interactive': '.orvu-task-row, .orvu-chip, .orvu-base-line',
  'aria-required-children': '.orvu-tasks-body [role="listbox"], .orvu-sheet-grid',
  'aria-required-parent': '.orvu-sheet-rowcell',
  'label-content-name-mismatch': '.orvu-base-bar button',
};

/** Runs in the page. */
async function seriousFindings(accepted: Readonly<Record<string, string>>): Promise<string[]> {
  // The function is sent to the page as source, so it can't reach this module's imports or
  // constants: axe comes from the window, and the accepted selectors come in as an argument.
  const { run } = Reflect.get(window, 'axe') as typeof axe;
  // `elementRef` makes axe hand back the elements themselves, which the filter below needs for
  // `matches`.
  const { violations } = await run('#surface, #hosts', { iframes: false, preload: false, elementRef: true });
  // A rule without an accepted selector falls back to `:not(*)`, which matches nothing, so all its
  // findings stay.
  return violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ id, nodes }) =>
      nodes
        .filter(({ element }) => !element?.matches(accepted[id] ?? ':not(*)'))
        .map(({ html }) => `${id}: ${html.slice(0, 200)}`),
    );
}

test.each(['light', 'dark'] as const)('no screen has a serious or critical finding, %s', async (colorScheme) => {
  await built.page.emulateMedia({ colorScheme });
  // Gathered over all screens before the check, so one failure lists them all.
  const findings: string[] = [];
  for (const screen of built.screens.flat()) {
    await built.show(screen);
    const found = await built.frame.evaluate(seriousFindings, accepted);
    findings.push(...found.map((finding) => `${screen.surface} ${screen.path}: ${finding}`));
  }
  expect(findings).toEqual([]);
});

const tasks: DemoScreen = { surface: 'tasks', path: 'all' };
const base: DemoScreen = { surface: 'base', path: 'Lists/Recipes.base' };
const board: DemoScreen = { surface: 'canvas', path: 'Boards/Hut weekend.canvas' };
const inbox: DemoScreen = { surface: 'mail', path: 'inbox' };
/**
 * Matches by the beginning of the label or title, so a button whose label goes on after the given
 * words is found too.
 */
const titled = (title: string) => `button:is([aria-label^="${title}"], [title^="${title}"])`;
const taskMenu = `.orvu-task-row ${titled('More')}`;
const thread = 'text=The hut: who brings what';

/** Each overlay: its screen, what is pressed there in turn, and what shows that it is drawn. */
const overlays: readonly (readonly [name: string, screen: DemoScreen, presses: readonly string[], shown: string])[] = [
  ['the task sheet', tasks, ['text=Lift the dahlias'], '.orvu-task-preview .cm-content'],
  ['a menu with a submenu', tasks, [taskMenu, '.orvu-menu >> text=Status'], '[role="menuitemradio"]'],
  ['the icon picker', tasks, [taskMenu, 'text=Change icon…'], '[role="dialog"] input[type="search"]'],
  ['the share dialog', tasks, [taskMenu, 'text=Share…'], '[role="dialog"] button'],
  ['the rules of the matrix', { ...tasks, path: 'matrix' }, ['.mod-rules'], '[data-orvu-popover]'],
  ['the views of a base', base, [titled('Views')], '[data-orvu-popover]'],
  ['its sorting', base, [titled('Sort')], '[data-orvu-popover] select'],
  ['its filters', base, [titled('Filter')], '[data-orvu-popover] select'],
  ['its properties', base, [titled('Properties')], '[data-orvu-popover] input'],
  ['the file chooser', board, [titled('Note from vault')], '[role="dialog"] .orvu-list'],
  ['the format sheet', board, ['.orvu-canvas-card:has-text("If it rains")', titled('Inspector')], 'text=Dotted'],
  ['the label picker', inbox, [thread, titled('Label')], '.orvu-mail-picker'],
  ['a reply', inbox, [thread, '.orvu-mail-replybar .mod-primary'], '.orvu-mail-compose .cm-content'],
];

test.each(overlays)('no serious or critical finding, light or dark: %s', async (_, screen, presses, shown) => {
  // Neighbouring rows often use the same screen; going by way of a folder makes each row start
  // with a change of screen.
  await built.show({ surface: 'folder', path: 'Garden' });
  await built.show(screen);
  // The order counts: a later press may aim at something that an earlier one opened.
  for (const press of presses) await built.frame.locator(press).first().tap();
  await built.frame.locator(shown).first().waitFor();
  for (const colorScheme of ['light', 'dark'] as const) {
    await built.page.emulateMedia({ colorScheme });
    // A new colour scheme can start transitions, so the contrast is measured after they end.
    await built.frame.evaluate(transitionsEnded);
    expect(await built.frame.evaluate(seriousFindings, accepted)).toEqual([]);
  }
});

/** Runs in the page: colours on their way would be measured wrongly. */
async function transitionsEnded(): Promise<void> {
  // Gives the page a frame in which changed styles can start their transitions.
  await new Promise(requestAnimationFrame);
  // Other animations are left out, since one that repeats forever would never finish.
  const transitions = document.getAnimations().filter((animation) => animation instanceof CSSTransition);
  // `finished` rejects when a transition is cancelled, which counts as ended here.
  await Promise.allSettled(transitions.map(({ finished }) => finished));
}
