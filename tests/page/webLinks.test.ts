import '../../src/design/sheets/app.css';
import { beforeAll, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import type { WebLink, WebLinkOptions } from '../../src/bridge/records/sharing';
import { notifyNoteWritten } from '../../src/bridge/vaultChanges';
import { openSharePopover } from '../../src/live/sharing/SharePopover';
import { reloadWebLinks } from '../../src/live/webLinks/webLinks';
import { currentToast, dismissToast } from '../../src/shared/toast/toast';
import { codePrompt } from '../../src/state/oneTimeCode';
import { startPage } from '../support/testPage';

/** The account service as a desktop reaches it; the phone refuses all of this. */
const service = vi.hoisted(() => ({
  links: [] as WebLink[],
  password: null as unknown,
  publications: 0,
  isDown: false,
}));

vi.mock('../../src/bridge/services/account', async (original) => ({
  ...(await original<object>()),
  listWebLinks: async () => service.links,
}));

vi.mock('../../src/bridge/desktop/desktopOnly', async (original) => ({
  ...(await original<object>()),
  async webLinkCreate(path: string, { password, totp }: WebLinkOptions) {
    if (totp !== '123') throw new Error('totp_required: a code, please');
    service.password = password;
    service.links = [
      { id: 'l', path, status: 'active', public: false, expires_at: null, url: 'u', has_password: true },
    ];
  },
  async webLinkUpdate(_id: string, { password }: WebLinkOptions) {
    service.password = password;
  },
  async webLinkDelete() {
    if (service.isDown) throw new Error('down: No answer.');
    service.links = [];
  },
  webLinkInvite: async (_id: string, emails: string[]) => emails.map((email) => ({ email, mailed: true, url: 'v' })),
  async webLinkPublish() {
    service.publications++;
    return service.links;
  },
}));

const button = (name: string) => page.getByRole('button', { name, exact: true });
const passwordField = page.getByLabelText('Password', { exact: true });

beforeAll(async () => {
  host.files.write('Cake.md', 'a');
  startPage();
  await import('../../src/live/sharing/SharePanel');
});

test('a link is made with a code, changed, mailed and ended', async () => {
  openSharePopover('Cake.md', document.body, 'link');
  await page.getByLabelText('Share to web').click();
  const first = (passwordField.element() as HTMLInputElement).value;
  await button('Publish link').click();
  codePrompt.value?.resolve('123');
  await expect.element(button('New password')).toBeVisible();
  expect(service).toMatchObject({ password: first, publications: 1 });

  await button('New password').click();
  expect(service.password).not.toBe(first);
  await expect.element(passwordField).toHaveValue(String(service.password));

  await userEvent.type(page.getByLabelText('Email to viewers'), 'a@b.example, c@d.example{Enter}');
  await expect.element(page.getByText('Sent to a@b.example, c@d.example.')).toBeVisible();

  service.isDown = true;
  await page.getByLabelText('Share to web').click();
  await expect.poll(() => currentToast.value?.text).toBe('No answer.');
  await expect.element(page.getByLabelText('Share to web')).toBeChecked();

  dismissToast();
  service.isDown = false;
  await button('Stop sharing to web').click();
  await expect.element(page.getByLabelText('Share to web')).not.toBeChecked();
});

test('links are published again after a change under them, and when they expire', async ({ onTestFinished }) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const expires_at = new Date(Date.now() + 600_000).toISOString();
  service.links = [{ id: 'l', path: 'Hut', status: 'active', public: true, expires_at, url: 'u', has_password: false }];
  service.publications = 0;
  await reloadWebLinks();
  const publicationsAfter = async (ms: number) => {
    await vi.advanceTimersByTimeAsync(ms);
    return service.publications;
  };
  notifyNoteWritten('Huts/a.md');
  expect(await publicationsAfter(15_000)).toBe(0);
  notifyNoteWritten('Hut/a.md');
  expect(await publicationsAfter(15_000)).toBe(1);
  expect(await publicationsAfter(571_000)).toBe(2);
});
