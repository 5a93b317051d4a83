import { spaceCreate, spaceLeave, spaceRemoveMember, spaceStop, spaceTransfer } from '../../bridge/desktop/desktopOnly';
import type { SharedFolder } from '../../bridge/records/sharing';
import { type ConfirmRequest, confirm } from '../../shared/dialog/dialogState';
import { baseName } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { refreshSharing } from '../../state/sharing/refreshSharing';
import { alreadySharedMessage, spaceCovering } from '../../state/sharing/sharedFolderRules';
import { remoteSpace, spaces } from '../../state/sharing/sharedFolders';
import { shareErrorText } from './shareErrors';
import { missingKeyText, requireSharingKey } from './sharingKey';

/** Starts an action without waiting for it; a failure becomes a toast. */
export function runShareAction(action: () => Promise<unknown>): void {
  action().catch((error: unknown) => toastError(shareErrorText(error)));
}

/** Shares a path and answers its vault id. Never fails: null when nothing was made, after a toast or `onKeyMissing`. */
export async function shareFolder(path: string, onKeyMissing?: () => void): Promise<string | null> {
  const covering = spaceCovering(spaces.peek(), path);
  if (covering) {
    toastError(alreadySharedMessage(covering));
    return null;
  }
  if (!(await requireSharingKey())) {
    onKeyMissing?.();
    return null;
  }
  try {
    const { vault_id } = await spaceCreate(path, path === '' ? 'Vault' : baseName(path));
    await refreshSharing();
    return vault_id;
  } catch (error) {
    toastError(`Couldn't share: ${shareErrorText(error)}`);
    return null;
  }
}

/** False: cancelled. Fails as the change does. */
async function changeIfConfirmed(question: ConfirmRequest, change: () => Promise<void>): Promise<boolean> {
  if (!(await confirm(question))) return false;
  await change();
  await refreshSharing();
  return true;
}

/** Takes a member's access away. The folder then gets a new key, so it fails without the user's own. */
export function confirmRemoveMember(spaceId: string, accountId: string, name: string): Promise<boolean> {
  const body = "They keep the copy they already have. New changes use a new key they can't read.";
  return changeIfConfirmed({ title: `Remove ${name}?`, body, confirmLabel: 'Remove', destructive: true }, async () => {
    if (!(await requireSharingKey())) throw new Error(missingKeyText);
    await spaceRemoveMember(spaceId, accountId);
  });
}

/** Hands the folder over to a member. */
export function confirmMakeOwner(spaceId: string, accountId: string, name: string): Promise<boolean> {
  const body = "You'll become an editor. Only the owner can invite and remove people.";
  return changeIfConfirmed({ title: `Make ${name} the owner?`, body, confirmLabel: 'Make owner' }, () =>
    spaceTransfer(spaceId, accountId),
  );
}

const localName = (vaultId: string) => spaces.peek().find((space) => space.vault_id === vaultId)?.name;

/** For the owner: ends the sharing for everybody. */
function confirmStopSharing(vaultId: string): Promise<boolean> {
  const title = `Stop sharing “${remoteSpace(vaultId)?.name ?? localName(vaultId) ?? ''}”?`;
  const body = 'Everyone loses access. Each person keeps the copy they have now.';
  return changeIfConfirmed({ title, body, confirmLabel: 'Stop sharing', destructive: true }, () => spaceStop(vaultId));
}

/** For the others: ends it for the user alone. */
function confirmLeaveSharedFolder(vaultId: string): Promise<boolean> {
  const title = `Leave “${localName(vaultId) ?? remoteSpace(vaultId)?.name ?? ''}”?`;
  const body = "Your copy stays in this vault as ordinary files. You'd need a new invite to rejoin.";
  return changeIfConfirmed({ title, body, confirmLabel: 'Leave', destructive: true }, () => spaceLeave(vaultId));
}

/** The user's way out of a shared folder: the owner stops sharing, the others leave. */
export function endSharingItem({ role, vault_id }: SharedFolder) {
  return role === 'owner'
    ? { label: 'Stop sharing', icon: 'x', run: () => runShareAction(() => confirmStopSharing(vault_id)) }
    : {
        label: 'Leave shared folder',
        icon: 'log-out',
        run: () => runShareAction(() => confirmLeaveSharedFolder(vault_id)),
      };
}
