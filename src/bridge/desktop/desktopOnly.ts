/** For what only the desktop build can do. */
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

export const newVaultWindow = throwing('newVaultWindow');
export const requestUpdateCheck = throwing('requestUpdateCheck');
export const webLinkCreate = throwing('webLinkCreate');
export const webLinkUpdate = throwing('webLinkUpdate');
export const webLinkDelete = throwing('webLinkDelete');
export const webLinkInvite = throwing('webLinkInvite');
export const webLinkPublish = throwing('webLinkPublish');
export const mailSkillInstall = throwing('mailSkillInstall');

export const spaceCreate = rejecting('spaceCreate');
export const spaceInvite = rejecting('spaceInvite');
export const spaceRemoveMember = rejecting('spaceRemoveMember');
export const spaceLeave = rejecting('spaceLeave');
export const spaceStop = rejecting('spaceStop');
export const spaceTransfer = rejecting('spaceTransfer');
export const inviteRevoke = rejecting('inviteRevoke');

/** News that only other windows and the desktop's own services could send. */
const silent = (_listener: (news: never) => void) => () => {};

export const subscribeSharingChanges = silent;
export const subscribeMailOpenRequests = silent;

/** The desktop offers to record a meeting that is about to begin; a phone has no such notice. */
export function notifyMeetingSoon(_meeting: MeetingOffer): void {}

export interface MeetingOffer {
  readonly title: string;
  readonly event: string;
  readonly auto: boolean;
}
