import { render } from 'preact';
import { beforeEach, expect, test, vi } from 'vitest';
import { Icon } from './Icon';
import { provideIconFiles } from './iconCatalogue';
import { iconMarkup } from './iconSprite';

const files: Readonly<Record<string, string>> = {
  'icons.json': '{"sprout":"<path d=\\"M1 1\\"/>"}',
  'icon-aliases-lu.json': '{"seedling":"sprout","gone":"nowhere"}',
  'icons-ph.json': '{"plant":"<path d=\\"M2 2\\"/>"}',
  'icons-tb.json': 'half a fi',
};

const readText = vi.fn((name: string) => {
  const text = files[name];
  if (text === undefined) throw new Error(`No file ${name}`);
  return text;
});
const reported = vi.spyOn(console, 'error').mockImplementation(() => {});

beforeEach(() => {
  readText.mockClear();
  reported.mockClear();
  provideIconFiles({ readText, imageUrl: (file) => `vault/${file}` });
});

function draw(name: string): HTMLElement {
  const place = document.createElement('div');
  document.body.append(place);
  render(<Icon name={name} />, place);
  return place;
}

function drawing(place: HTMLElement): string | undefined {
  const reference = place.querySelector('use')?.getAttribute('href') ?? '';
  return document.querySelector(reference || 'none')?.innerHTML;
}

test('the interface draws its own glyphs without reading a catalogue', () => {
  expect(drawing(draw('chevron-right'))).toContain('<path');
  expect(readText).not.toHaveBeenCalled();
});

test.each([
  ['a glyph', 'sprout', 'M1 1'],
  ['one by its former name', 'seedling', 'M1 1'],
  ['one of another family', 'ph:plant', 'M2 2'],
])('%s is drawn from its catalogue, which is read once', (_, name, path) => {
  expect(drawing(draw(name))).toContain(path);
  expect(drawing(draw(name))).toContain(path);
  expect(new Set(readText.mock.calls.flat()).size).toBe(readText.mock.calls.length);
});

test.each([
  ['an unknown name', 'no-such-glyph'],
  ['a name that every object has', 'constructor'],
  ['an alias of nothing', 'gone'],
  ['a name in a broken catalogue', 'tb:plant'],
  ['no icon value', 'No Icon'],
])('%s draws nothing and is reported once', (_, name) => {
  expect(draw(name).innerHTML).toBe('');
  expect(draw(name).innerHTML).toBe('');
  expect(reported.mock.calls.filter(([text]) => text === `Icon: no sprite symbol for "${name}"`)).toHaveLength(1);
});

test('an emoji is text, and a picture is cropped by its place in the box', () => {
  expect(draw('emoji:🌱').querySelector('text')?.textContent).toBe('🌱');
  const picture = draw('image:hut.png#0.5,0.5,0.5,1').querySelector('img');
  expect(picture?.getAttribute('src')).toBe('vault/hut.png');
  expect(picture?.style.width).toBe('200%');
});

test('markup for text refers to the same drawing; there is none for emoji', () => {
  const place = document.createElement('div');
  place.innerHTML = iconMarkup('sprout');
  expect(drawing(place)).toContain('M1 1');
  expect(iconMarkup('emoji:🌱')).toBe('');
});
