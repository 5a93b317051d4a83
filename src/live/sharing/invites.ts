import { type ReadonlySignal, signal } from '@preact/signals';
import { inviteRevoke, spaceInvite } from '../../bridge/desktop/desktopOnly';
import type { CreatedInvite } from '../../bridge/records/sharing';
import { refreshSharing } from '../../state/sharing/refreshSharing';

const urls = signal<ReadonlyMap<string, string>>(new Map());

/** The addresses of the invites that this page made, by invite id: the service tells each only once. */
export const inviteUrls: ReadonlySignal<ReadonlyMap<string, string>> = urls;

function rememberUrls(invites: readonly CreatedInvite[]): void {
  urls.value = new Map([...urls.peek(), ...invites.map(({ id, url }) => [id, url] as const)]);
}

/** Invites people by their addresses. Fails with the host's error, like the next two. */
export async function inviteToSpace(spaceId: string, emails: readonly string[]): Promise<void> {
  rememberUrls(await spaceInvite(spaceId, emails));
  await refreshSharing();
}

/** Replaces an invite and answers the new one's address. The old one goes only once the new one exists. */
export async function resendInvite(spaceId: string, inviteId: string, email: string): Promise<string> {
  const [invite] = await spaceInvite(spaceId, [email]);
  if (!invite) throw new Error(`No invite was made for ${email}.`);
  await inviteRevoke(spaceId, inviteId);
  rememberUrls([invite]);
  await refreshSharing();
  return invite.url;
}

export async function revokeInvite(spaceId: string, inviteId: string): Promise<void> {
  await inviteRevoke(spaceId, inviteId);
  await refreshSharing();
}
