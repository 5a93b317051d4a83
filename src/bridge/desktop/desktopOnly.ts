import type { CreatedInvite, WebLink, WebLinkInvite, WebLinkOptions } from '../records/sharing';

/** The refusal of whatever only the desktop build can do. */
export function unavailableOnMobile(name: string): never {
  throw new Error(`${name} is unavailable on mobile`);
}

/** Fails when it is called. */
const throwing =
  (name: string) =>
  (..._args: unknown[]): never =>
    unavailableOnMobile(name);

/** Answers a promise that fails. */
const rejecting =
  (name: string) =>
  async (..._args: unknown[]): Promise<never> =>
    unavailableOnMobile(name);

/** A change at the account service, as the desktop makes it. */
type Write<Args extends unknown[], Answer = void> = (...args: Args) => Promise<Answer>;

export const newVaultWindow = throwing('newVaultWindow');
export const requestUpdateCheck = throwing('requestUpdateCheck');
export const webLinkCreate: Write<[path: string, options: WebLinkOptions]> = throwing('webLinkCreate');
export const webLinkUpdate: Write<[id: string, change: WebLinkOptions]> = throwing('webLinkUpdate');
export const webLinkDelete: Write<[id: string]> = throwing('webLinkDelete');
export const webLinkInvite: Write<[id: string, emails: readonly string[]], readonly WebLinkInvite[]> =
  throwing('webLinkInvite');
export const webLinkPublish: Write<[], readonly WebLink[]> = throwing('webLinkPublish');
export const mailSkillInstall = throwing('mailSkillInstall');

export const spaceCreate: Write<[path: string, name: string], { readonly vault_id: string }> = rejecting('spaceCreate');
export const spaceInvite: Write<[spaceId: string, emails: readonly string[]], readonly CreatedInvite[]> =
  rejecting('spaceInvite');
export const spaceRemoveMember: Write<[spaceId: string, accountId: string]> = rejecting('spaceRemoveMember');
export const spaceLeave: Write<[vaultId: string]> = rejecting('spaceLeave');
export const spaceStop: Write<[vaultId: string]> = rejecting('spaceStop');
export const spaceTransfer: Write<[spaceId: string, accountId: string]> = rejecting('spaceTransfer');
export const inviteRevoke: Write<[spaceId: string, inviteId: string]> = rejecting('inviteRevoke');

/** News that only other windows and the desktop's own services could send. */
const silent =
  <News>(_listener: (news: News) => void) =>
  () => {};

export const subscribeSharingChanges = silent;
export const subscribeMailOpenRequests = silent<{ readonly kind: string; readonly key: string }>;

/** The desktop offers to record a meeting that is about to begin; a phone has no such notice. */
export function notifyMeetingSoon(_meeting: MeetingOffer): void {}

export interface MeetingOffer {
  readonly title: string;
  readonly event: string;
  readonly auto: boolean;
}
