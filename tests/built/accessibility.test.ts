import axe from 'axe-core';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { type BuiltPage, openBuiltPage } from './builtPage';

let built: BuiltPage;
beforeAll(async () => {
  built = await openBuiltPage();
  await built.frame.evaluate(axe.source);
});
afterAll(() => built?.close());

/** Roles and names that are kept although axe objects, by rule: rows and chips that hold buttons, cells without rows. */
const accepted: Readonly<Record<string, string>> = {
  'nested-interactive': '.orvu-task-row, .orvu-chip',
  'aria-required-children': '.orvu-tasks-body > [role="listbox"], .orvu-sheet-grid',
  'aria-required-parent': '.orvu-sheet-rowcell, .orvu-sheet-cell',
  'label-content-name-mismatch': '.orvu-base-bar button',
};

/** Runs in the page. */
async function seriousFindings(accepted: Readonly<Record<string, string>>): Promise<string[]> {
  const { run } = Reflect.get(window, 'axe') as typeof axe;
  const { violations } = await run('#surface', { iframes: false, preload: false, elementRef: true });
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
  const findings: string[] = [];
  for (const screen of built.screens.flat()) {
    await built.show(screen);
    const found = await built.frame.evaluate(seriousFindings, accepted);
    findings.push(...found.map((finding) => `${screen.surface} ${screen.path}: ${finding}`));
  }
  expect(findings).toEqual([]);
});
