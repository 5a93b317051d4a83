import { beforeAll, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { sampleAudioUrl } from '../../host/app/gallery/sampleAudio';
import { mediaInfo } from '../../src/components/media/mediaInfo';
import { formatDuration } from '../../src/shared/dates/clockTexts';
import { orvuContent } from '../../src/shell/orvuContent';
import { startPage } from '../support/testPage';

// Elements can't load from the asset origin of tests.
const addresses = vi.hoisted(() => new Map<string, string>());
vi.mock('../../src/bridge/fileUrl', async (original) => ({
  ...(await original<object>()),
  fileUrl: (path: string) => addresses.get(path) ?? 'data:,nothing',
}));

function putPicture(path: string, width: number, height: number): void {
  addresses.set(path, Object.assign(document.createElement('canvas'), { width, height }).toDataURL());
  host.files.write(path, `${width} ${height}`);
}

const show = (path: string, surface: string) => orvuContent.mount({ path, surface, editable: true });
const stage = () => page.elementLocator(document.querySelector('.orvu-media-stage') ?? document.body);

async function dragLeft(): Promise<number> {
  await userEvent.dragAndDrop(stage(), stage(), {
    sourcePosition: { x: 200, y: 100 },
    targetPosition: { x: 80, y: 100 },
  });
  return stage().element().scrollLeft;
}

beforeAll(startPage);

test('a picture fits, zooms, and pans only when it is larger than the stage', async () => {
  putPicture('wide.png', 3000, 200);
  show('wide.png', 'image');
  await expect.element(page.getByText('3000 × 200')).toBeVisible();
  const width = () => page.getByAltText('wide.png').element().getBoundingClientRect().width;
  expect(width()).toBe(stage().element().clientWidth);
  expect(await dragLeft()).toBe(0);

  await page.getByRole('button', { name: '100%' }).click();
  expect(width()).toBe(3000);
  await page.getByRole('button', { name: '200%' }).click();
  expect(width()).toBe(6000);
  const middle = stage().element().scrollLeft;
  expect(middle).toBeGreaterThan(2000);
  expect(await dragLeft()).toBe(middle + 120);
  await expect.element(stage()).not.toHaveClass('is-panning');
});

test('a changed file is measured again', async () => {
  putPicture('small.png', 4, 3);
  show('small.png', 'image');
  await expect.element(page.getByText('4 × 3')).toBeVisible();
  putPicture('small.png', 8, 6);
  await expect.element(page.getByText('8 × 6')).toBeVisible();
  expect(mediaInfo('note.md')).toBeNull();
});

test('a sound shows its length', async () => {
  addresses.set('Sounds/rain.wav', sampleAudioUrl(3));
  show('Sounds/rain.wav', 'audio');
  await expect.element(page.getByText('0:03')).toBeVisible();
  expect([3725, 65, 59.6, -4].map(formatDuration)).toEqual(['1:02:05', '1:05', '1:00', '0:00']);
});

test.each([
  ['image', 'broken.png'],
  ['audio', 'broken.mp3'],
  ['video', 'broken.mp4'],
])("%s that can't be decoded is handed to another app", async (surface, name) => {
  show(`Old/${name}`, surface);
  await expect.element(page.getByText(`${name} is gone`)).toBeVisible();
  host.files.write(`Old/${name}`, 'no picture, sound or film');
  show(`Old/${name}`, surface);
  await expect.element(page.getByText(`${name} could not be opened`)).toBeVisible();
  await page.getByRole('button', { name: 'Reveal in Finder' }).click();
  expect(host.calls.findLast(({ method }) => method === 'host.openWith')?.args).toEqual([`/vault/Old/${name}`]);
});
