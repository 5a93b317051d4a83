/*
 * Renders `HtmlContent` three times into one place: an opened `details` must stay the same element
 * when only the title changes, since equal HTML leaves the layout effect idle, and new HTML must
 * replace it.
 */
import { render } from 'preact';
import { expect, test } from 'vitest';
import { cleanHtml } from './cleanHtml';
import { HtmlContent } from './HtmlContent';

test('shown HTML keeps what was opened and typed in it until it changes, and its forms stay on the page', () => {
  const place = document.body.appendChild(document.createElement('main'));
  const show = (html: string, title: string) =>
    render(<HtmlContent html={cleanHtml(html)} class="orvu-note" title={title} />, place);
  const form = '<details><summary>a</summary>b</details><form action="https://a.example/"><input type="text"></form>';

  show(form, 'first');
  const details = place.querySelector('.orvu-note details');
  details?.toggleAttribute('open');
  show(form, 'second');
  expect(place.querySelector('[title=second] details[open]')).toBe(details);

  // It has to bubble, as the listener sits on the `div` around the form, and without `cancelable`
  // `defaultPrevented` would stay false.
  const submit = new SubmitEvent('submit', { bubbles: true, cancelable: true });
  place.querySelector('form')?.dispatchEvent(submit);
  expect(submit.defaultPrevented).toBe(true);

  show('<p>new</p>', 'second');
  expect(place.textContent).toBe('new');
  render(null, place);
  place.remove();
});
