/*
 * Checks, with real layout and hit testing, that `coverLinks` catches presses on a text link and
 * on a linked picture, and leaves plain text to the frame. Clicks are sent to whatever element the
 * page finds at a point.
 */
import './mailBody.css';
import { expect, onTestFinished, test } from 'vitest';
import { coverLinks } from './coverLinks';

test('links can be pressed in a frame that hears nothing, and its text can be selected', async () => {
  const card = document.body.appendChild(document.createElement('div'));
  card.style.cssText = 'position: relative; padding: 30px';
  onTestFinished(() => card.remove());
  const frame = card.appendChild(document.createElement('iframe'));
  const picture = `<img height="60" src="data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg'/%3E">`;
  frame.srcdoc = `<p>Words</p><a href="#soil">Soil</a><p><a href="#pears">${picture}</a></p>`;
  await new Promise((loaded) => frame.addEventListener('load', loaded));
  const content = frame.contentDocument ?? document;
  const pressed: (string | null)[] = [];
  onTestFinished(coverLinks(frame, content, (link) => pressed.push(link.getAttribute('href'))));
  const press = (selector: string) => {
    // Positions inside a frame count from its own corner, so the frame's offset is added. A link
    // at 8 in a frame at 38 is pressed at 51, 5 pixels inside its edge.
    const { x = 0, y = 0 } = content.querySelector(selector)?.getBoundingClientRect() ?? {};
    const { left, top } = frame.getBoundingClientRect();
    const place = { clientX: left + x + 5, clientY: top + y + 5 };
    const touched = document.elementFromPoint(place.clientX, place.clientY);
    touched?.dispatchEvent(new MouseEvent('click', { ...place, bubbles: true }));
    return touched;
  };
  // The covers are placed by a `ResizeObserver`, so not at once. A press before that hits the
  // frame and records nothing, which is why "#soil" is expected just once.
  await expect.poll(() => press('a')).not.toBe(frame);
  press('img');
  expect(pressed).toEqual(['#soil', '#pears']);
  expect(press('p')).toBe(frame);
});
