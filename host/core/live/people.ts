import type { Account, SharedFolder } from '../../../src/bridge/records/sharing';
import { isText, readItems } from '../../../src/shared/recordRules';
import type { Person } from '../host';
import { isObject, type JsonObject, settingsFile } from '../settingsFile';
import type { Vault } from '../vault';

/** Fixed, since the vault keeps settings of each person under the id. */
export const userIds = {
  first: '5b0f6a52-3c1d-4e8a-9a47-1d2c8e7f0a11',
  second: 'c7d94e03-8f26-4b5c-b1e9-6a3f5d0b2c22',
} as const;

/** Stands in for the account service: `{ "first": { "display_name", "email" }, "second": … }`. */
export const accountsPath = '.orvu/demo-accounts.json';

type Name = keyof typeof userIds;

export const spacesPath = (person: Name): string => `.orvu/users/${userIds[person]}/spaces.json`;

export type Share = Pick<SharedFolder, 'vault_id' | 'prefix' | 'name' | 'role'>;

/** Somebody who can be signed in, with the folders that they share. */
export interface Member {
  readonly account: Account;
  readonly shares: readonly Share[];
}

/** Looks people up in the vault's files. Null: signed out, as everybody is in a vault without accounts. */
export function membersOf(vault: Vault): (person: Person) => Member | null {
  const accounts = settingsFile(vault, accountsPath, (stored) => stored);
  const shares = {
    first: settingsFile(vault, spacesPath('first'), readShares),
    second: settingsFile(vault, spacesPath('second'), readShares),
  };
  return (person) => {
    const stored = person && accounts()[person];
    if (!person || !isObject(stored)) return null;
    const account = {
      account_id: userIds[person],
      display_name: isText(stored.display_name) ? stored.display_name : '',
      email: isText(stored.email) ? stored.email : '',
      twoStep: stored.twoStep === true,
    };
    return { account, shares: shares[person]() };
  };
}

function readShares({ spaces }: JsonObject): readonly Share[] {
  return readItems<Share>(spaces, (entry) => {
    if (!isObject(entry)) return null;
    const { vault_id, prefix, name, role } = entry;
    // A colon marks the room of a note.
    if (!isText(vault_id) || vault_id.includes(':') || !isText(prefix)) return null;
    return { vault_id, prefix, name: isText(name) ? name : prefix, role: role === 'owner' ? 'owner' : 'editor' };
  });
}
