/*
 * Answers requests about the signed-in person's account and shared folders, reading both through
 * `membersOf`. The caller is looked up anew at each request, and each share becomes a remote space
 * that lists the people who share the same vault id. The backup requests get null.
 */
import { utf8ToBytes } from '@noble/hashes/utils.js';
import type { BackupRequests, RemoteSpace, SharingRequests, SpaceMember } from '../../../src/bridge/records/sharing';
import { toBase64 } from '../base64';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { type Member, membersOf, type Share } from './people';

type AccountRequests = Pick<SharingRequests, 'host.accountMe' | 'host.spacesRemote'> &
  Pick<BackupRequests, 'host.backupState' | 'host.mailBackupStatus'>;

/** Who is signed in and what they share. There is no account service, and so no backup. */
export function accountMethods({ vault, caller }: HostContext): MethodTable {
  const memberOf = membersOf(vault);

  // The outer role is the caller's own; the roles in `members` come from each person's own shares.
  function remoteSpace({ vault_id: id, name, role }: Share): RemoteSpace {
    const members = [memberOf('first'), memberOf('second')].flatMap((member) => (member ? membership(member, id) : []));
    return { id, name, role, members, invites: [], wrapped: null };
  }

  return {
    'host.accountMe': () => memberOf(caller().person)?.account ?? null,
    'host.spacesRemote': () => memberOf(caller().person)?.shares.map(remoteSpace) ?? [],
    'host.backupState': () => null,
    'host.mailBackupStatus': () => null,
  } satisfies Answers<unknown, AccountRequests>;
}

function membership({ account, shares }: Member, vaultId: string): SpaceMember[] {
  // The ids in `userIds` have 36 ASCII characters, so the first 32 and the last 32 both make
  // exactly 32 bytes.
  const { account_id, display_name, email } = account;
  // Nothing is encrypted here: any 32 bytes that differ from person to person do as public keys.
  const keys = {
    x25519_pub: toBase64(utf8ToBytes(account_id.slice(0, 32))),
    ed25519_pub: toBase64(utf8ToBytes(account_id.slice(-32))),
  };
  return shares
    .filter((share) => share.vault_id === vaultId)
    .map(({ role }) => ({ account_id, display_name, email, role, has_key: true, ...keys }));
}
