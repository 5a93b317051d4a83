import { effect, type ReadonlySignal, signal } from '@preact/signals';
import { webLinkDelete, webLinkPublish } from '../../bridge/desktop/desktopOnly';
import type { WebLink } from '../../bridge/records/sharing';
import type { WatchEvent } from '../../bridge/records/vault';
import { listWebLinks } from '../../bridge/services/account';
import { userLinksPath } from '../../bridge/userFiles';
import { onNoteWritten, onVaultChanges } from '../../bridge/vaultChanges';
import { currentUserId } from '../../bridge/vaultSettings';
import { dayMs } from '../../shared/dates/clockTexts';
import { isAtOrUnder } from '../../shared/pathParts';
import { linkErrorText } from '../sharing/shareErrors';
import { publishScheduler } from './publishScheduler';

export interface PublishState {
  readonly busy: boolean;
  /** Why the last publication failed. */
  readonly error: string | null;
}

const publishDelayMs = 15_000;

/** A timer with a longer delay fires at once. */
const longestDelayMs = 2 ** 31 - 1;

const links = signal<readonly WebLink[]>([]);
const state = signal<PublishState>({ busy: false, error: null });

/** The user's web links. The phone's host has none. */
export const webLinks: ReadonlySignal<readonly WebLink[]> = links;

/** One for all links, since they are published together. */
export const publishState: ReadonlySignal<PublishState> = state;

const webLinkPublisher = publishScheduler(publishDelayMs, async () => {
  state.value = { ...state.peek(), busy: true };
  try {
    links.value = await webLinkPublish();
    state.value = { busy: false, error: null };
  } catch (error) {
    state.value = { busy: false, error: linkErrorText(error) };
  }
});

/** Asks for the list of web links again. Never fails: without an answer the list stays. */
export async function reloadWebLinks(): Promise<void> {
  links.value = await listWebLinks().catch(() => links.peek());
}

/** Never fails: see `publishState`. */
function publishNow(): Promise<void> {
  return webLinkPublisher.now();
}

/** Called after a link was made, changed or deleted: waits for the new list, but not for the publication. */
export async function reloadAndPublish(): Promise<void> {
  await reloadWebLinks();
  void publishNow();
}

/** Deletes a web link. Fails with the host's error. */
export async function deleteWebLink(id: string): Promise<void> {
  await webLinkDelete(id);
  await reloadAndPublish();
}

/** The link of exactly this path. */
export function webLinkFor(path: string): WebLink | undefined {
  return links.value.find((link) => link.path === path);
}

function linkCoversPath(linkPath: string, path: string): boolean {
  return linkPath === '' || isAtOrUnder(path, linkPath);
}

/** Publishes again in a while, if an active link shows the path. */
function schedulePublishFor(path: string): void {
  if (links.peek().some((link) => link.status === 'active' && linkCoversPath(link.path, path)))
    webLinkPublisher.schedule();
}

/** When a link that lasts so many days ends; null, for never, at 0. */
export function expiryFromDays(days: number, now = Date.now()): string | null {
  return days > 0 ? new Date(now + days * dayMs).toISOString() : null;
}

function followChanges(events: readonly WatchEvent[]): void {
  for (const { path } of events) {
    if (!path.startsWith('.orvu/')) schedulePublishFor(path);
    else if (path === userLinksPath(currentUserId())) void reloadWebLinks();
  }
}

/** Only a publication takes the pages of a public link down. Answers what cancels the timers. */
function publishAtExpiries(): () => void {
  const expiryTimers = links.value
    .flatMap((link) => (link.public && link.expires_at ? [Date.parse(link.expires_at) - Date.now() + 1000] : []))
    .filter((delay) => delay > 0 && delay < longestDelayMs)
    .map((delay) => setTimeout(() => void publishNow(), delay));
  return () => expiryTimers.forEach(clearTimeout);
}

/** Loads the links, and keeps what they show current. */
export function startWebLinks(): void {
  void reloadWebLinks();
  onNoteWritten(schedulePublishFor);
  onVaultChanges(followChanges);
  effect(publishAtExpiries);
}
