/*
 * Tests the custom elements in a browser with their stylesheets, mostly through what a reader can
 * see, press or have read out. The short helpers find elements by selector or role, the builders
 * make sample markup, and `show` puts it in the page. Some tests change the root's attributes, the
 * address, mocks or timers, and `afterEach` puts those back for the next one.
 */
import '../tokens.css';
import '../sheets/design-components.css';
import './main';
import axe from 'axe-core';
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';

const root = document.documentElement;
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
/**
 * `expect.unreachable` throws, so a missing element fails the test with its selector, and callers
 * never get undefined.
 */
const one = (selector: string) => all(selector)[0] ?? expect.unreachable(`no ${selector}`);
const role = (name: string) => `[data-orvu-role="${name}"]`;
const texts = (selector: string) => all(selector).map(({ textContent }) => textContent);
const press = (name: string) => page.getByRole('button', { name }).click();

/** Shows markup and moves it once, so that every test also holds for an element that was moved. */
async function show(html: string): Promise<void> {
  document.body.innerHTML = `<main>${html}</main>`;
  // Gives work that was queued as a microtask the time to run before the move, so that an upgraded
  // element is moved and not a raw one.
  await Promise.resolve();
  document.body.append(one('main'));
  await Promise.resolve();
}

afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  // Removing `style` also clears the custom properties that a test has set on the root, such as a
  // long duration.
  for (const name of ['data-theme', 'data-motion', 'style']) root.removeAttribute(name);
  // A hash that stays behind could select a tab or mark a section in a later test.
  history.replaceState(null, '', location.href.replace(location.hash, ''));
});

/**
 * The first tab has no label and two are marked as selected, to cover the fallback name and the
 * choice between them. The id has a letter beyond ASCII, which a hash carries percent-encoded.
 */
const tabs = `<orvu-tabs label="Seasons"><orvu-tab selected>a</orvu-tab>
  <orvu-tab label="Summer" selected>b</orvu-tab><orvu-tab label="Autumn" id="jesień">c</orvu-tab></orvu-tabs>`;
/**
 * Rows lie 100 apart and series 30, so row 1 of series 2 starts at 160.
 */
const bar = (row: number, series: number) =>
  `<rect data-i="${row}" data-series="${series}" data-paint="${series}" x="${row * 100 + series * 30}" width="20" height="90"/>`;
const chart = (kind: string, marks: string, table: string) => `
  <orvu-chart class="orvu-chart" data-kind="${kind}" role="img" aria-label="Weather">
  <div class="orvu-chart-frame"><div class="orvu-chart-plot"><svg>${marks}</svg></div></div>
  <ul class="orvu-chart-legend"><li data-series="1">Rain</li><li data-series="2">Sun</li></ul>
  <details class="orvu-chart-data"><summary>Data</summary><table>${table}</table></details></orvu-chart>`;
/**
 * The marks are listed by series, so the arrow keys meet May Rain, June Rain, May Sun and June
 * Sun, in that order.
 */
const bars = chart(
  'bar',
  bar(0, 1) + bar(1, 1) + bar(0, 2) + bar(1, 2),
  '<thead><tr><th>Month<th>Rain<th>Sun<tbody><tr><th>May<td>1<td>2<tr><th>June<td>3<td>4',
);
/**
 * The red attribute loses to the style, whose colour comes from a variable on the host. A copy
 * taken out of the page can't look that variable up, so it needs the computed colour.
 */
const view = (theme: string, token: string) =>
  `<div class="orvu-diagram-view orvu-diagram-${theme}"><svg viewBox="0 0 800 400"><rect class="box" id="${theme}"
   fill="red" width="800" height="400" style="fill: var(${token})"/></svg></div>`;
const diagram = `<orvu-diagram class="orvu-diagram" role="img" aria-label="Heap" style="--day: #fff; --night: #010203">
  ${view('light', '--day')}${view('dark', '--night')}</orvu-diagram>`;
const picture = (name: string) => `data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' id='${name}'/>`;
/**
 * The second image sits in a link, which keeps its own meaning when pressed.
 */
const gallery = `<orvu-gallery><img alt="Pear" src="${picture('a')}">
  <a href="#b"><img alt="Plum" src="${picture('b')}"></a></orvu-gallery>`;

test.each([
  '<orvu-toc><a href="#">top</a><a href="#nowhere">lost</a></orvu-toc>',
  '<orvu-tabs><p>no panel</p></orvu-tabs>',
  '<orvu-details><p>no summary</p></orvu-details>',
  '<orvu-copy><p>no code</p></orvu-copy>',
  '<orvu-gallery><p>no image</p></orvu-gallery>',
  '<orvu-chart><div class="orvu-chart-plot"></div></orvu-chart>',
  '<orvu-diagram><pre>not drawn</pre></orvu-diagram>',
])('markup that lacks something stays as it is: %s', async (html) => {
  await show(html);
  // Compares the markup exactly, so a single attribute or empty part left on the element would
  // fail.
  expect(one('main').innerHTML).toBe(html);
});

test('upgraded elements have a sound accessibility tree, and ids that no author took', async () => {
  // Takes the ids from orvu-tab-0 to orvu-tab-49, so that generated ones have to avoid them.
  const taken = Array.from({ length: 50 }, (_, index) => `<i id="orvu-tab-${index}"></i>`).join('');
  await show(
    `${taken}${tabs}${bars}${diagram}${gallery}<orvu-search></orvu-search><orvu-theme-toggle></orvu-theme-toggle>`,
  );
  const { violations } = await axe.run(one('main'), { rules: { 'color-contrast': { enabled: false } } });
  expect(violations.filter(({ impact }) => impact !== 'minor').map(({ id }) => id)).toEqual([]);
  const ids = all('[id]').map(({ id }) => id);
  // A set drops repeated values but keeps the order, so both lists are equal only if no id occurs
  // twice.
  expect(ids).toEqual([...new Set(ids)]);
});

test('tabs show one panel, chosen by press or key, and take in a later one', async () => {
  await show(tabs);
  const shown = () => all('orvu-tab').flatMap((panel) => (panel.checkVisibility() ? [panel.textContent] : []));
  // Of two tabs marked as selected, the later one wins.
  expect(shown()).toEqual(['b']);
  await page.getByRole('tab', { name: 'Tab 1' }).click();
  // Starts from the first panel: left wraps round to c, right wraps back to a, End gives c, up
  // gives b and Home gives a.
  for (const [key, panel] of Object.entries({ ArrowLeft: 'c', ArrowRight: 'a', End: 'c', ArrowUp: 'b', Home: 'a' })) {
    await userEvent.keyboard(`{${key}}`);
    expect(shown()).toEqual([panel]);
    // Exactly one tab can be reached with the Tab key, and it is both the selected and the focused
    // one.
    expect(all('[role="tab"][tabindex="0"][aria-selected="true"]')).toEqual([document.activeElement]);
  }
  location.hash = 'jesień';
  one('orvu-tab').insertAdjacentHTML('afterend', '<orvu-tab label="Late"><i id="frost">d</i></orvu-tab>');
  await expect.poll(() => texts('[role="tab"]')).toEqual(['Tab 1', 'Late', 'Summer', 'Autumn']);
  // The new tab shifts the others by one place, yet the panel chosen by the hash stays shown.
  expect(shown()).toEqual(['c']);
  // This id belongs to an element inside the panel, not to the panel itself.
  location.hash = 'frost';
  await expect.poll(shown).toEqual(['d']);
});

test('the contents mark the section that is read, and the one that is jumped to', async () => {
  // Two screens of space keep the headings far enough apart for one to be read at a time.
  const space = '<div style="height: 200vh"></div>';
  await show(`<orvu-toc><a href="#one">One</a><a href="#%C5%BCniwa">Two</a></orvu-toc>
    ${space}<h2 id="one">1</h2>${space}<h2 id="żniwa">2</h2>`);
  const current = () => texts('[aria-current="true"]');
  one('#one').scrollIntoView();
  await expect.poll(current).toEqual(['One']);
  location.hash = 'żniwa';
  await expect.poll(current).toEqual(['Two']);
  // Above the first heading no section is being read, so no link is marked.
  scrollTo(0, 0);
  await expect.poll(current).toEqual([]);
});

test('a disclosure closes when its wipe has ended, or at once with less motion', async () => {
  await show('<orvu-details summary="More"><orvu-copy><code>x</code></orvu-copy></orvu-details>');
  const isOpen = () => one('details').hasAttribute('open');
  // The nested copy element is moved into the panel as well, and must still have just one button.
  expect([isOpen(), all(role('copy')).length]).toEqual([false, 1]);
  // Long enough that the closing wipe can't end before the test finishes it by hand.
  root.style.setProperty('--orvu-dur-1', '100s');
  // The first press opens and the second starts to close. The state then already says closed,
  // while `details` has to stay open for the wipe to be seen.
  one('summary').click();
  one('summary').click();
  expect([isOpen(), one('orvu-details').dataset.orvuState]).toEqual([true, 'closed']);
  const [wipe] = one(role('panel')).getAnimations();
  expect(wipe?.effect?.getTiming().duration).toBe(100_000);
  wipe?.finish();
  await expect.poll(isOpen).toBe(false);

  // The query `all` matches in any case, so each question about the reader's settings, less motion
  // among them, is answered with yes. The inner call still reaches the real function, because a
  // spy passes calls on until it is given a result.
  vi.spyOn(window, 'matchMedia').mockReturnValue(matchMedia('all'));
  await show('<orvu-details><details open><summary>More</summary>text</details></orvu-details>');
  expect(texts(role('panel'))).toEqual(['text']);
  one('summary').click();
  expect(isOpen()).toBe(false);
});

test('code is copied, or selected when the clipboard refuses', async () => {
  await show('<orvu-copy><pre>$ <code>dig</code></pre></orvu-copy>');
  // Only the timeouts are faked; other clocks go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  // The first copy succeeds and the second is refused.
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValueOnce().mockRejectedValueOnce(new Error());
  const labelAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return texts(role('copy')).join();
  };
  one(role('copy')).click();
  expect([await labelAfter(1000), write.mock.calls]).toEqual(['Copied', [['$ dig']]]);
  one(role('copy')).click();
  // The timer of the first copy had 600 ms left at the second press. If it weren't cleared, the
  // label would be back to Copy long before 1599 ms; the next check adds the last millisecond of
  // the 1600.
  expect([await labelAfter(1599), `${getSelection()}`]).toEqual(['Copy failed — text selected', '$ dig']);
  expect(await labelAfter(1)).toBe('Copy');
});

test.each([true, false])('the theme goes round; the store works: %s', async (works) => {
  // `expect.unreachable` throws here in place of a store that refuses to write.
  if (!works) vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => expect.unreachable());
  await show('<orvu-theme-toggle></orvu-theme-toggle>');
  // System stands for no choice: the attribute goes away and nothing stays stored, so the run with
  // the failing store begins with an empty entry.
  for (const [name, choice] of Object.entries({ Light: 'light', Dark: 'dark', System: null })) {
    await press('Colour theme');
    expect([texts('button'), root.getAttribute('data-theme')]).toEqual([[name], choice]);
    expect(localStorage.getItem('orvu-theme')).toBe(works ? choice : null);
  }
});

test('the theme follows another window', async () => {
  await show('<orvu-theme-toggle></orvu-theme-toggle><iframe></iframe>');
  // A storage event reaches only other documents of the same origin, so the write has to come from
  // a frame.
  document.querySelector('iframe')?.contentWindow?.localStorage.setItem('orvu-theme', 'dark');
  await expect.poll(() => [texts('button'), root.dataset.theme]).toEqual([['Dark'], 'dark']);
});

test('knobs reach their property and no other', async () => {
  // The second value tries to bring in a declaration of its own, and has to be dropped as a whole.
  await show('<orvu-grid min="180px" gap="1px; color: red"><p>a</p></orvu-grid>');
  expect(one('orvu-grid').style.cssText).toBe('--orvu-grid-min: 180px;');
  one('orvu-grid').removeAttribute('min');
  expect(one('orvu-grid').style.cssText).toBe('');
});

test('a chart tells its values to pointer and keys, without the series that are off', async () => {
  await show(bars);
  await userEvent.hover(one('[data-i="0"][data-series="2"]'));
  expect([texts(role('tooltip')), all(role('crosshair')).length]).toEqual([['May — Sun 2'], 1]);
  const captionAfter = async (keys: string) => {
    await userEvent.keyboard(keys);
    return texts(role('status')).join();
  };
  one('orvu-chart').focus();
  // The first step left lands on the last of four marks, and the step right stays there.
  expect(await captionAfter('{ArrowLeft}{ArrowRight}')).toBe('June — Sun 4');
  expect(await captionAfter('{Escape}')).toBe('');
  // Escape clears the words but not the position, so the walk goes on from index 3 to 2.
  expect(await captionAfter('{ArrowLeft}')).toBe('May — Sun 2');
  await press('Sun');
  expect(all('rect').map((mark) => mark.checkVisibility())).toEqual([true, true, false, false]);
  // Only two marks are left, so index 2 plus 1 is held at 1, the last mark of Rain.
  expect(await captionAfter('{ArrowRight}')).toBe('June — Rain 3');
  // The focus is on the legend item since the press, so Enter brings the series back, and the step
  // goes from index 1 to 2.
  expect(await captionAfter('{Enter}{ArrowRight}')).toBe('May — Sun 2');
});

test('the slices of a pie share one column, and have no crosshair', async () => {
  // Kale is series 2, but its row has only two cells, so the value comes from column 1.
  await show(chart('pie', bar(0, 1) + bar(1, 2), '<thead><tr><th>Crop<th>kg<tbody><tr><th>Leek<td>5<tr><th>Kale<td>7'));
  await userEvent.hover(one('rect[data-series="2"]'));
  expect([texts(role('tooltip')), all(role('crosshair'))]).toEqual([['Kale — kg 7'], []]);
});

test('what a chart says of a mark at its edge lies within the chart, and its table is no mark', async () => {
  const name = 'The rainiest day of this year';
  // The marks start at 0 and at 260, near both edges of a chart in 300 pixels, and the long name
  // makes the tooltip wide.
  await show(chart('bar', bar(0, 0) + bar(2, 2), `<tbody><tr><th>${name}<td>1<tr><th>b<td>2<tr><th>${name}<td>3`));
  one('main').style.width = '300px';
  const { left, right } = one('orvu-chart').getBoundingClientRect();
  for (const mark of all('rect')) {
    await userEvent.hover(mark);
    const tooltip = one(role('tooltip')).getBoundingClientRect();
    // One pixel of slack allows for rounding.
    expect(tooltip.left).toBeGreaterThanOrEqual(left - 1);
    expect(tooltip.right).toBeLessThanOrEqual(right + 1);
  }
  // The summary lies in the chart but outside its frame, so moving there takes the tooltip away.
  await userEvent.hover(one('summary'));
  expect(texts(role('tooltip'))).toEqual([]);
});

test('a diagram is enlarged and copied as the reader sees it', async () => {
  root.dataset.theme = 'dark';
  await show(diagram);
  await userEvent.hover(one('orvu-diagram'));
  await press('Fullscreen');
  expect(all(`${role('diagram-overlay')} rect`).map(({ id }) => id)).toEqual(['dark']);
  await userEvent.keyboard('{Escape}');
  expect(all(role('diagram-overlay'))).toEqual([]);

  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  one(role('copy-svg')).click();
  // The copy calls the clipboard within the click itself, so there is nothing to wait for.
  const text = writeText.mock.lastCall?.[0] ?? '';
  // The variable for the dark theme is #010203, which computes to these three numbers.
  expect(text).toContain('fill:rgb(1, 2, 3);');
  expect(text).not.toMatch(/class=|fill=|var\(/);

  // Drawing the PNG takes time, so the mock hands over the items through a promise.
  const written = new Promise<ClipboardItems>((resolve) => {
    vi.spyOn(navigator.clipboard, 'write').mockImplementation(async (items) => resolve(items));
  });
  vi.spyOn(window, 'devicePixelRatio', 'get').mockReturnValue(2);
  one(role('copy-png')).click();
  const png = await createImageBitmap((await (await written)[0]?.getType('image/png')) ?? new Blob());
  // The view box of 800 by 400 is doubled by the pixel ratio of 2.
  expect([png.width, png.height]).toEqual([1600, 800]);
});

test('the lightbox goes round all images and gives the focus back', async () => {
  await show(gallery);
  expect(all('img[role="button"]')).toEqual([one('img')]);
  // `:modal` matches only a dialog that was opened as modal, not one that merely has the open
  // attribute.
  const shown = () => one('dialog:modal > img').getAttribute('alt');
  one('img').focus();
  await userEvent.keyboard('{Enter}');
  expect(shown()).toBe('Pear');
  // Left from the first of two images wraps to the last, and Next wraps back to the first.
  await userEvent.keyboard('{ArrowLeft}');
  expect(shown()).toBe('Plum');
  await press('Next');
  expect(shown()).toBe('Pear');
  await press('Close');
  expect([all('dialog[open]'), document.activeElement]).toEqual([[], one('img')]);
});
