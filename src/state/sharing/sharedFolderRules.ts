import type { RemoteSpace, SharedFolder, SpaceMember } from '../../bridge/records/sharing';
import { baseName, isAtOrUnder, movedPath } from '../../shared/pathParts';

type Named = Pick<SharedFolder, 'name'>;

/** A folder as people type or paste it, in the form that is compared. */
export function cleanFolderPath(text: string): string {
  return text.replaceAll('\\', '/').replace(/^\/+|\/+$/g, '');
}

/** Whether one of two folders is the other or lies in it. */
export function prefixesOverlap(a: string, b: string): boolean {
  return a === '' || b === '' || a === b || a.startsWith(`${b}/`) || b.startsWith(`${a}/`);
}

/** The first shared folder that a path touches, from above or below. */
export function spaceCovering<Space extends Pick<SharedFolder, 'prefix'>>(
  spaces: readonly Space[],
  path: string,
): Space | null {
  const folder = cleanFolderPath(path);
  return spaces.find((space) => prefixesOverlap(space.prefix, folder)) ?? null;
}

export function alreadySharedMessage({ name }: Named): string {
  return `“${name}” is already shared. Manage that share instead.`;
}

function nestedShareMessage(moving: Named, other: Named): string {
  return `Shared folders can't be nested: “${moving.name}” can't go inside “${other.name}”.`;
}

type Sealed = Pick<RemoteSpace, 'role' | 'wrapped'> & { readonly members: readonly Pick<SpaceMember, 'has_key'>[] };

/** The people whom the user, as owner, still has to give the key of a folder. */
export function membersAwaitingKeys<Space extends Sealed>(
  spaces: readonly Space[],
): { readonly space: Space; readonly member: Space['members'][number] }[] {
  return spaces
    .filter((space) => space.role === 'owner' && space.wrapped !== null)
    .flatMap((space) => space.members.filter((member) => !member.has_key).map((member) => ({ space, member })));
}

interface SharedFolderMove {
  readonly vault_id: string;
  readonly from: string;
  readonly to: string;
  /** The name that the others know the folder by, where its own will differ. */
  readonly remote?: string;
}

export type SharedFolderMovePlan = { readonly moves: readonly SharedFolderMove[] } | { readonly refused: string };

/** What moving a path does to the shared folders at and in it, or why it may not be moved there. */
export function planSharedFolderMoves(
  spaces: readonly SharedFolder[],
  fromPath: string,
  toPath: string,
  exists: (path: string) => boolean,
): SharedFolderMovePlan {
  const [from, to] = [cleanFolderPath(fromPath), cleanFolderPath(toPath)];
  if (from === '' || to === '' || from === to) return { moves: [] };
  const moves: SharedFolderMove[] = [];
  const isMoved = ({ prefix }: SharedFolder) => isAtOrUnder(prefix, from);
  for (const space of spaces.filter(isMoved)) {
    const prefix = movedPath(space.prefix, from, to);
    const other = spaces.find((staying) => !isMoved(staying) && prefixesOverlap(staying.prefix, prefix));
    if (other) return { refused: nestedShareMessage(space, other) };
    const remote = space.remote ?? baseName(space.prefix);
    const keepsName = exists(space.prefix) && remote !== baseName(prefix);
    moves.push({ vault_id: space.vault_id, from: space.prefix, to: prefix, ...(keepsName && { remote }) });
  }
  return { moves };
}
