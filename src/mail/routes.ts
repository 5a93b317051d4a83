import { signal } from '@preact/signals';
import { subscribeMailOpenRequests } from '../bridge/desktop/desktopOnly';
import { subscribeMailReveal } from '../bridge/pushHubs';
import type { MailReveal } from '../bridge/records/mail';
import { stopAll } from '../shared/stopAll';
import { activeLeaf, type LeafKind } from '../state/leaves';
import { openTarget, showInActiveLeaf } from '../state/navigate';
import { patchWorkspaceState, workspaceState } from '../state/workspaceState';
import { withMailStore } from './mailErrors';
import { mailViewTitle, splitMailViewAccount } from './viewKeys';

/** The approval that its list scrolls to and focuses, once: the list clears it. */
export const focusApprovalId = signal<string | null>(null);

/** Shows a view; without a key the one that is open, else the last one, else the inbox. */
export function openMailView(key?: string): void {
  const leaf = activeLeaf.peek();
  const target = key ?? (leaf?.kind === 'mail' ? leaf.target : null) ?? workspaceState().mailLastView ?? 'inbox';
  patchWorkspaceState({ mailLastView: target });
  showInActiveLeaf('mail', target, mailViewTitle(splitMailViewAccount(target).view));
}

function isShown(kind: LeafKind, target: string): boolean {
  const leaf = activeLeaf.peek();
  return leaf?.kind === kind && leaf.target === target;
}

export function openMailThread(thread: string): void {
  if (isShown('mail-thread', thread)) return;
  openTarget('mail-thread', thread, withMailStore('', (store) => store.thread(thread)?.subject.trim()) || 'Email');
}

export function openMailCompose(draft: string): void {
  if (isShown('mail-compose', draft)) return;
  openTarget('mail-compose', draft, withMailStore('', (store) => store.draft(draft)?.subject.trim()) || 'New email');
}

function openApproval(id: string): void {
  focusApprovalId.value = id;
  openMailView('approvals');
}

export function threadOfMessage(message: string): string | null {
  return withMailStore(null, (store) => store.messageThread(message));
}

/** Opens a thread ("t"), the thread of a message ("m") or an approval. False when that leads nowhere. */
function routeMailOpen(kind: string, key: string): boolean {
  if (kind === 'approval') {
    openApproval(key);
    return true;
  }
  const thread = kind === 'm' ? threadOfMessage(key) : kind === 't' && key;
  if (thread) openMailThread(thread);
  return Boolean(thread);
}

export function mailThreadLink(thread: string): string {
  return `orvu://mail/t/${thread}`;
}

/** Opens what a mail link names. False for a text that is no mail link, and for one that leads nowhere. */
export function openMailLink(text: string): boolean {
  const [, kind, key] = /^orvu:\/\/mail\/(t|m|approval)\/(\w+)\/?$/.exec(text.trim()) ?? [];
  return kind !== undefined && key !== undefined && routeMailOpen(kind, key);
}

function reveal(target: MailReveal): void {
  if ('thread' in target) openMailThread(target.thread);
  else if ('approval' in target) openApproval(target.approval);
  else if ('draft' in target) openMailCompose(target.draft);
  else if ('view' in target) openMailView(target.view);
}

/** Opens what the host and other windows ask for, until the returned function is called. */
export function subscribeMailOpens(): () => void {
  return stopAll([subscribeMailOpenRequests(({ kind, key }) => routeMailOpen(kind, key)), subscribeMailReveal(reveal)]);
}
