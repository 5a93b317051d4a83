/** A vault folder that is shared with other people. */
interface SharedFolder {
  /** Without slashes at its ends; "" is the whole vault. */
  readonly prefix: string;
  readonly name: string;
}

interface Member {
  readonly has_key: boolean;
}

interface RemoteSpace<M extends Member> {
  readonly role: string;
  /** The folder's key, sealed for the owner. */
  readonly wrapped: unknown;
  readonly members: readonly M[];
}

/** A folder as people type or paste it, in the form that is compared. */
export function cleanFolderPath(text: string): string {
  return text.replaceAll('\\', '/').replace(/^\/+|\/+$/g, '');
}

/** Whether one of two folders is the other or lies in it. */
export function prefixesOverlap(a: string, b: string): boolean {
  return a === '' || b === '' || a === b || a.startsWith(`${b}/`) || b.startsWith(`${a}/`);
}

/** The first shared folder that a path touches, from above or below. */
export function spaceCovering<Space extends SharedFolder>(spaces: readonly Space[], path: string): Space | null {
  const folder = cleanFolderPath(path);
  return spaces.find((space) => prefixesOverlap(space.prefix, folder)) ?? null;
}

export function alreadySharedMessage({ name }: Pick<SharedFolder, 'name'>): string {
  return `“${name}” is already shared. Manage that share instead.`;
}

export function nestedShareMessage(moving: Pick<SharedFolder, 'name'>, other: Pick<SharedFolder, 'name'>): string {
  return `Shared folders can't be nested: “${moving.name}” can't go inside “${other.name}”.`;
}

/** The people whom the user, as owner, still has to give the key of a folder. */
export function membersAwaitingKeys<M extends Member, Space extends RemoteSpace<M>>(
  spaces: readonly Space[],
): { readonly space: Space; readonly member: M }[] {
  return spaces
    .filter((space) => space.role === 'owner' && space.wrapped !== null)
    .flatMap((space) => space.members.filter((member) => !member.has_key).map((member) => ({ space, member })));
}
