/*
 * Fills mails with script payloads, remote addresses, blur styles and oversized content, and
 * checks what the page makes of them. A payload that runs calls attacked on the page's window,
 * which adds to the shared array ran, and the tests with payloads expect that array to be empty at
 * their end. showMessage replaces the mailbox by one thread with the given message and opens it;
 * tests about HTML bodies then look into the document of the mail's frame.
 */
import { beforeAll, expect, test } from 'vitest';
import { cdp, page } from 'vitest/browser';
import { host } from '../support/pageHost';
import { button, mailFrame, openMail, openThread } from '../support/mailScreen';
import { attacks, disguised } from '../support/scriptPayloads';
import { giveMailbox } from '../support/testMailbox';
import { startPage } from '../support/testPage';

/**
 * Not emptied between tests, so a payload of the first test that runs late is still noticed by the
 * second.
 */
const ran: unknown[] = [];
const payloads = [...attacks, ...disguised, '<script>parent.attacked(1)</script>'].join('');

beforeAll(async () => {
  Object.assign(window, { attacked: (element: unknown) => ran.push(element) });
  await giveMailbox();
  startPage();
});

async function showMessage(message: object, subject = 'Mail'): Promise<void> {
  await giveMailbox({ threads: [{ key: 't_a', subject, messages: [{ text: 'x', ...message }] }] });
  await openThread('t_a');
}

test('payloads in subjects, names, texts and file names stay text', async () => {
  // The joined payloads end in a closing script tag. Its last angle bracket is dropped, because
  // the address that follows the name stands in angle brackets itself.
  const name = payloads.replace(/[<>]$/, '');
  await showMessage(
    { from: `${name} <a@b.example>`, text: payloads, files: [{ name: payloads, text: 'x' }] },
    payloads,
  );
  await expect.element(page.getByRole('heading')).toHaveTextContent(payloads);
  await expect.element(button('Save to vault')).toBeInTheDocument();
  const injected = () => document.querySelector('#surface :is(img, iframe, details, animate, form, script)');
  expect(injected()).toBeNull();
  await openMail('inbox');
  await expect.element(page.getByRole('option')).toHaveTextContent('attacked');
  expect(injected()).toBeNull();
  expect(ran).toEqual([]);
});

test('a body runs nothing, requests nothing, and neither leaves nor outgrows its frame', async () => {
  const far = `${location.origin}/tracked`;
  const session = cdp();
  const requested: string[] = [];
  await session.send('Fetch.enable', { patterns: [{ urlPattern: `${far}*` }] });
  // Requests for the watched address are held by the browser, noted here and then aborted, so they
  // are seen whether or not anything would have answered.
  session.on('Fetch.requestPaused', ({ requestId, request }) => {
    requested.push(request.url);
    void session.send('Fetch.failRequest', { requestId, errorReason: 'Aborted' });
  });
  await showMessage({
    html: `<meta http-equiv="refresh" content="0;url=${far}"><base href="${far}/"><link rel="stylesheet" href="${far}">
      <link rel="preconnect" href="${far}"><style>@import "${far}"; @font-face { font-family: f; src: url(${far}) }
      p { font-family: f; background: url(${far}); position: fixed; inset: 0 }</style><p>Hello</p>
      <img src="${far}"><img srcset="${far} 1x"><table background="${far}"><td>a</table><video poster="${far}"></video>
      <svg><image href="${far}"/><a xlink:href="${far}"><text>b</text></a></svg><object data="${far}"></object>
      <form action="${far}"><button>Go</button></form><a href="/tracked" target="_top">c</a><a href="javascript:parent.attacked(1)">d</a>
      <img name="documentElement"><img name="body"><div style="height: 100vh">tall</div>${payloads}`,
  });
  const { frame, content } = await mailFrame();
  // Without allow-scripts the browser runs no script in the frame, while allow-same-origin lets
  // the page read and measure its document.
  expect(frame.getAttribute('sandbox')).toBe('allow-same-origin');
  expect(content.body.querySelector('meta, base, link, iframe, object, form, script')).toBeNull();
  for (const element of content.querySelectorAll('a, button')) {
    element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
  }
  // Whatever the frame had asked for would be seen before this.
  await fetch(`${far}-control`).catch(() => {});
  await session.send('Fetch.disable');
  // The control request matches the watched pattern too. An empty list could also mean that
  // nothing was being caught; this one entry shows that the watching worked and that the body
  // asked for nothing.
  expect(requested).toEqual([`${far}-control`]);
  expect(frame.contentDocument).toBe(content);
  // The block of 100vh is as tall as the frame, so a frame that simply followed its content could
  // keep growing; the limit shows that it settles.
  expect(frame.offsetHeight).toBeLessThan(1000);
  expect(ran).toEqual([]);
  expect(host.calls.filter(({ method }) => method === 'host.openExternal')).toEqual([]);
});

test('nothing in a body is blurred, which would hold up the whole app', async () => {
  // Among important declarations, those in a layer win over those outside of one, and inline ones
  // win over ordinary rules. The mail below uses each of these ways, so a single plain rule
  // against blurring would not be enough.
  const blur = 'filter: blur(9px) !important; backdrop-filter: blur(9px) !important';
  await showMessage({
    html: `<style>body p, body p::before { ${blur}; content: "b" } @layer { p { ${blur} } }</style>
      <p>a</p><p style="color: red; ${blur}">c</p><svg style="${blur}"><text>d</text></svg>`,
  });
  const { content } = await mailFrame();
  const drawn = [...content.body.querySelectorAll('p, svg')].flatMap((element) =>
    ['', '::before'].map((part) => getComputedStyle(element, part)),
  );
  // Two paragraphs and one svg, each with its ::before, give six styles with two properties each,
  // so 12 values.
  expect(drawn.flatMap(({ filter, backdropFilter }) => [filter, backdropFilter])).toEqual(Array(12).fill('none'));
  expect(content.querySelectorAll('p')[1]?.style.color).toBe('red');
});

test('a text without an end comes in parts, so that only those in sight are laid out', async () => {
  // First 15,000 characters with spaces to divide at, then 12,000 without any. The link comes last
  // and must stay whole in its part to be recognised.
  const text = `${'word '.repeat(3000)}\n\n${'a'.repeat(12_000)}😀 https://a.example`;
  await showMessage({ text });
  const parts = () => [...document.querySelectorAll('.orvu-mail-text-part')];
  await expect
    .poll(() =>
      parts()
        .map(({ textContent }) => textContent)
        .join(''),
    )
    .toBe(text);
  expect(Math.max(...parts().map(({ textContent }) => textContent.length))).toBeLessThan(5010);
  expect(parts().at(-1)?.querySelector('a')?.textContent).toBe('https://a.example');
});

const sentence = 'Words that go on for a good while, as they do in a newsletter. '.repeat(4);

test.each([
  `<table width="600"><tr><td width="300">${sentence}</td><td width="300">${sentence}</td></tr></table>`,
  `<style>.w { min-width: 600px }</style><div class="w"><table style="width: 600px"><td>${sentence}</table></div>`,
])('a mail made for 600 px fits at the size of its text, and its frame follows its height', async (html) => {
  await showMessage({ html: `${html}<details class="orvu-mail-quote"><summary>…</summary>${sentence}</details>` });
  const { frame, content } = await mailFrame();
  const root = content.documentElement;
  expect(root.scrollWidth).toBe(root.clientWidth);
  // The mail has to fit by becoming narrower; shrinking it as a whole would also pass the check of
  // the width, but make its text smaller.
  expect(content.body.style.zoom).toBe('1');
  const folded = frame.offsetHeight;
  expect(Math.abs(root.offsetHeight - folded)).toBeLessThanOrEqual(1);
  content.querySelector('summary')?.click();
  await expect.poll(() => frame.offsetHeight).toBeGreaterThan(folded);
  // Folding the quote again must bring back the exact height, which a frame that can only grow
  // would fail.
  content.querySelector('summary')?.click();
  await expect.poll(() => frame.offsetHeight).toBe(folded);
});
