/*
 * Tests the custom elements and charts that notes may contain, and the rules for running a script
 * that lies in the vault itself. The app's own script is loaded for notes with such elements,
 * while that of the vault waits until somebody agrees to it. The first three groups of tests
 * belong together, as the consent given in the first decides what later starts load. The remaining
 * tests mount notes and use the drawn elements by touch and keyboard.
 */
import '../../src/design/sheets/design-components.css';
import '../../src/design/components/main';
import { beforeAll, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { openText, startPage, tap, textbox } from '../support/testPage';

const tabs = `Watering

<orvu-tabs>
<orvu-tab label="In early spring"><p>Little</p></orvu-tab>
<orvu-tab label="In high summer"><p>Plenty</p></orvu-tab>
</orvu-tabs>

End
`;
const chart = 'Rain\n\n```chart\ntype: bar\nx: m\ny: [mm]\nsource:\n  values:\n    - { m: May, mm: 4 }\n```\n\nEnd\n';
/**
 * Throws as soon as it runs, and names two elements in its text: `orvu-tabs`, which the app has
 * too, and `orvu-weather`, which only the vault has.
 */
const vaultScript = 'throw new Error("orvu-tabs and orvu-weather")';
const weather = '<orvu-weather></orvu-weather>\n';
const summer = () => page.getByRole('tab', { name: 'In high summer' });

beforeAll(() => {
  host.files.write('design/orvu-components.js', vaultScript);
  startPage();
});

/**
 * File names in the order of the document. A script with another name gives an empty list, which
 * `flat` removes.
 */
const scripts = () => Array.from(document.scripts, ({ src }) => /\w+-components\.js$/.exec(src)?.[0] ?? []).flat();

async function press(name: string): Promise<void> {
  const button = page.getByRole('button', { name, exact: true });
  await expect.element(button).toBeVisible();
  await tap(button);
}

let starts = 0;

/** As the next start of the app does it. */
async function start(): Promise<void> {
  for (const script of document.querySelectorAll('script[src$="-components.js"]')) script.remove();
  const anew = '../../src/components/notePane/loadDesignComponents.ts';
  // A new number in the query makes the browser evaluate the module afresh. With the same address
  // it would hand back the instance it has, along with what that remembers from the last start.
  const { loadDesignComponents } = await import(/* @vite-ignore */ `${anew}?${++starts}`);
  await loadDesignComponents(weather);
}

test('the script of the vault runs only once somebody has agreed to just these bytes, where a note needs it', async () => {
  const offer = () => page.getByRole('button', { name: 'Run…', exact: true }).query();
  for (const [path, text] of Object.entries({
    'One.md': tabs,
    'Two.md': '<orvu-rain></orvu-rain>\n',
    'Three.md': weather,
  })) {
    // Looks back at the note before: neither `orvu-tabs`, which the app can draw, nor `orvu-rain`,
    // which the vault's script doesn't name, may bring up the offer. Only the third note does.
    expect(offer()).toBeNull();
    host.files.write(path, text);
    await openText(path);
    await expect.poll(scripts).toEqual(['design-components.js']);
  }
  await press('Run…');
  await press('Cancel');
  await start();
  await press('Run…');
  // The first button only asks. After a refusal, a new start and a second question there is still
  // no script of the vault in the page.
  expect(scripts()).toEqual(['design-components.js']);
  await press('Run');
  await expect.poll(scripts).toEqual(['design-components.js', 'orvu-components.js']);
  const added = document.querySelector<HTMLScriptElement>('script[src$="/orvu-components.js"]');
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(vaultScript));
  // The browser compares the file with this hash before running it, so bytes other than those
  // agreed to are not run.
  expect(added?.integrity).toBe(`sha256-${btoa(String.fromCharCode(...new Uint8Array(hash)))}`);
});

test('a message that nobody takes up does not come back', async () => {
  // One comment more makes other bytes, for which there is no consent, so the offer comes back.
  // Once dismissed, it stays away at the next start with the same bytes.
  host.files.write('design/orvu-components.js', `${vaultScript} // ignored`);
  await start();
  expect(currentToast.value?.action?.label).toBe('Run…');
  dismissToast();
  await start();
  expect(currentToast.value).toBeNull();
  host.files.write('design/orvu-components.js', vaultScript);
});

// Relies on the consent from the first test. The same bytes load without a question, now ahead of
// the app's script, which has to follow although the first one throws. `alert(1)` was never agreed
// to and isn't loaded.
test.each([
  ['comes first, and that of the app also when it fails', vaultScript, ['orvu-components.js', 'design-components.js']],
  ['has to be agreed to again when it has changed', 'alert(1)', ['design-components.js']],
])('from the next start on it %s', async (_, text, expected) => {
  host.files.write('design/orvu-components.js', text);
  await start();
  await expect.poll(scripts).toEqual(expected);
});

test('where a note is only read, its elements answer to finger and keys', async () => {
  host.files.write('Read.md', tabs);
  orvuContent.mount({ path: 'Read.md', surface: 'markdown', editable: false, view: null });
  await expect.element(summer()).toBeVisible();
  await tap(summer());
  await expect.element(page.getByText('Plenty')).toBeVisible();
  // The tap has put the focus on the second tab, and Home goes from there to the first.
  await userEvent.keyboard('{Home}');
  await expect.element(page.getByText('Little')).toBeVisible();
});

test('"back" closes a picture that was enlarged, and only then leaves the note', async () => {
  host.files.write('Pictures.md', '<orvu-gallery><img src="sky.png" alt="Sky"></orvu-gallery>\n');
  orvuContent.mount({ path: 'Pictures.md', surface: 'markdown', editable: false, view: null });
  await press('Sky');
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // The first call closes the picture and says so; the second finds nothing to close, which leaves
  // "back" free to leave the note.
  expect([orvuContent.dismissOverlay(), orvuContent.dismissOverlay()]).toEqual([true, false]);
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  await press('Sky');
  host.files.write('Pictures.md', 'Somebody else has taken it out.');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The picture went away with its element, so it must not be left behind as something that "back"
  // would still have to close.
  expect(orvuContent.dismissOverlay()).toBe(false);
});

test.each([
  ['tabs', tabs, '[role="tab"]', '<orvu-tabs>'],
  ['a chart', chart, '[data-orvu-ready] .orvu-chart-plot', 'type: bar'],
])('where it can be edited, a tap on %s shows the source', async (name, text, selector, source) => {
  host.files.write(`${name}.md`, text);
  await openText(`${name}.md`);
  // Bound to the path of the note, so that an element from a note shown earlier doesn't count as
  // drawn.
  const drawn = () => document.querySelector(`[data-orvu-path="${name}.md"] ${selector}`);
  await expect.poll(drawn).not.toBeNull();
  await tap(drawn() ?? document.body);
  await expect.element(textbox()).toHaveTextContent(source);
});
