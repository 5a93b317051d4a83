/*
 * Checks the text form of icons in both directions, and the geometry of the square cut out of a
 * picture. Tables of accepted and refused texts go through the parser, then a crop is written and
 * read back. The remaining tests cover moving a crop inside its picture, turning it into CSS, and
 * finding pictures that no icon value shows.
 */
import { expect, test } from 'vitest';
import { clampCrop, cropStyle, imageIconValue, parseIconValue, unusedIconImages } from './iconValue';

/**
 * What both image rows of the table below must parse to. The second row gets there because
 * `parseFloat` stops at the first character that isn't part of a number, so "0.5px" and "1.5#"
 * still count.
 */
const crop = { cx: 0.5, cy: 0.5, s: 1, a: 1.5 };

test.each([
  ['folder', { kind: 'glyph', family: 'lu', name: 'folder' }],
  ['lu:folder', { kind: 'glyph', family: 'lu', name: 'folder' }],
  ['tb:folder-2', { kind: 'glyph', family: 'tb', name: 'folder-2' }],
  ['emoji:🌱', { kind: 'emoji', char: '🌱' }],
  ['emoji:a:b', { kind: 'emoji', char: 'a:b' }],
  ['image:hut_1.png#0.5,0.5,1,1.5', { kind: 'image', file: 'hut_1.png', crop }],
  ['image:hut.png#0.5,0.5px,1 ,1.5#', { kind: 'image', file: 'hut.png', crop }],
])('%s is an icon', (text, icon) => {
  expect(parseIconValue(text)).toEqual(icon);
});

test.each([
  ['nothing', ''],
  ['a capital letter', 'Folder'],
  ['an unknown family', 'xx:folder'],
  ['a family without a name', 'lu:'],
  ['no emoji', 'emoji:'],
  ['no crop', 'image:hut.png'],
  ['three numbers', 'image:hut.png#0.5,0.5,1'],
  ['five numbers', 'image:hut.png#0.5,0.5,1,1,1'],
  ['a crop that is too small', 'image:hut.png#0.5,0.5,0.04,1'],
  ['a centre outside', 'image:hut.png#1.2,0.5,1,1'],
  ['no proportions', 'image:hut.png#0.5,0.5,1,0'],
  ['another folder', 'image:a/hut.png#0.5,0.5,1,1'],
  ['the folder above', 'image:..#0.5,0.5,1,1'],
])('%s is no icon', (_, text) => {
  expect(parseIconValue(text)).toBeNull();
});

test('a crop is written with four decimals at most and read back', () => {
  // A third times 10000 rounds to 3333, so 0.3333 is what comes back, not the original fraction.
  const value = imageIconValue('hut.png', { cx: 1 / 3, cy: 0.5, s: 1, a: 1.5 });
  expect(value).toBe('image:hut.png#0.3333,0.5,1,1.5');
  expect(parseIconValue(value)).toMatchObject({ crop: { cx: 0.3333, cy: 0.5, s: 1, a: 1.5 } });
});

// The wide picture's side of 2 is first cut to 1. Half of it is then 1 / (2 * 2) = 0.25 of the
// width, so a centre at 0 moves to 0.25.
test.each([
  ['a wide picture', { cx: 0, cy: 0, s: 2, a: 2 }, { cx: 0.25, cy: 0.5, s: 1, a: 2 }],
  ['a tall picture', { cx: 1, cy: 1, s: 0.5, a: 0.5 }, { cx: 0.75, cy: 0.875, s: 0.5, a: 0.5 }],
  ['a square that fits', { cx: 0.4, cy: 0.6, s: 0.5, a: 1 }, { cx: 0.4, cy: 0.6, s: 0.5, a: 1 }],
])('the crop of %s is moved inside', (_, wanted, clamped) => {
  expect(clampCrop(wanted)).toEqual(clamped);
});

test.each([
  [
    { cx: 0.5, cy: 0.5, s: 1, a: 2 },
    { width: '200%', height: '100%', left: 'calc(50% - 100%)', top: 'calc(50% - 50%)' },
  ],
  [
    { cx: 0.5, cy: 0.25, s: 0.5, a: 0.5 },
    { width: '200%', height: '400%', left: 'calc(50% - 100%)', top: 'calc(50% - 100%)' },
  ],
])('a cropped picture is placed by its whole size', (wanted, style) => {
  expect(cropStyle(wanted)).toEqual(style);
});

test('only pictures that no icon shows are unused', () => {
  const values = ['image:hut.png#0.5,0.5,1,1', 'folder', 7, 'image:bad.png#1'];
  expect(unusedIconImages(['bad.png', 'hut.png', 'lake.png'], values)).toEqual(['bad.png', 'lake.png']);
});
