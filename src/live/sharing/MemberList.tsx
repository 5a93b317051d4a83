/*
 * Draws who has access to a shared folder and who is invited to it, from the `RemoteSpace` it is
 * given. The menus on the rows only start actions, through `runShareAction`, so that a failure
 * becomes a toast. Nothing here changes the list itself: the actions read sharing again, and the
 * rows follow when a new `remote` is passed in. The footer with the key fingerprints stands apart
 * and also works without a `remote`.
 */
import { Fragment } from 'preact';
import { useMemo, useState } from 'preact/hooks';
import type { RemoteSpace, SpaceMember } from '../../bridge/records/sharing';
import { Avatar } from '../../shared/blocks/Avatar';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { Icon } from '../../shared/icons/Icon';
import { type MenuEntry, openMenu } from '../../shared/menu/menuState';
import { nameOrFallback } from '../../shared/text/personNames';
import { toast } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { keyState } from '../../state/sharing/sharedFolders';
import { inviteUrls, resendInvite, revokeInvite } from './invites';
import { confirmMakeOwner, confirmRemoveMember, runShareAction } from './shareActions';
import { keyFingerprint } from './sharingKey';

type SpaceInvite = RemoteSpace['invites'][number];

/**
 * Rows, questions and the key list all take the name from here, so a person is called the same in
 * each.
 */
const nameOf = (member: SpaceMember) => nameOrFallback(member.display_name, member.email);

function memberMenu(spaceId: string, member: SpaceMember): MenuEntry[] {
  // Makes a click handler from either question. The type of `confirmMakeOwner` fits both, since
  // they take the same three arguments. A cancelled question answers false and shows nothing more.
  const ask = (question: typeof confirmMakeOwner) => () =>
    runShareAction(() => question(spaceId, member.account_id, nameOf(member)));
  return [
    { label: 'Make owner', icon: 'key-round', run: ask(confirmMakeOwner) },
    'sep',
    { label: 'Remove', icon: 'trash-2', danger: true, run: ask(confirmRemoveMember) },
  ];
}

function inviteMenu(spaceId: string, { id, email }: SpaceInvite): MenuEntry[] {
  const copyLink = async () => {
    // Only invites made since the page loaded are in the map. For others, copying replaces the
    // invite: a new one is made, the old one is revoked, and a link handed out earlier goes with
    // it.
    const url = inviteUrls.peek().get(id) ?? (await resendInvite(spaceId, id, email));
    await copyToClipboard(url, 'Copied invite link');
  };
  const resend = async () => {
    // The new address is not needed here: `resendInvite` has already remembered it under the new
    // id, for a later copy.
    await resendInvite(spaceId, id, email);
    toast(`Sent a new invite to ${email}`);
  };
  return [
    { label: 'Copy invite link', icon: 'link', run: () => runShareAction(copyLink) },
    { label: 'Resend', icon: 'mail', run: () => runShareAction(resend) },
    'sep',
    { label: 'Revoke', icon: 'x', danger: true, run: () => runShareAction(() => revokeInvite(spaceId, id)) },
  ];
}

interface MenuButtonProps {
  /**
   * Names the button for screen readers, in place of whatever text it shows.
   */
  readonly label: string;
  /**
   * Without it the button shows its arrow alone and is styled as an icon button.
   */
  readonly text?: string;
  readonly title?: string;
  readonly entries: readonly MenuEntry[];
}

function MenuButton({ label, text, title, entries }: MenuButtonProps) {
  return (
    <button
      type="button"
      class={text ? 'orvu-btn mod-sm mod-ghost' : 'orvu-btn mod-sm mod-ghost mod-icon'}
      aria-haspopup="menu"
      aria-label={label}
      title={title}
      onClick={(event) => openMenu(event.currentTarget, entries, { align: 'end' })}
    >
      {text}
      <Icon name="chevron-down" size={12} />
    </button>
  );
}

interface MemberListProps {
  readonly remote: RemoteSpace;
  readonly ownId: string;
}

function MemberRow({ remote, ownId, member }: MemberListProps & { readonly member: SpaceMember }) {
  const name = nameOf(member);
  // Decides three things below. An owner is never shown as joining, whatever `has_key` says; the
  // owner's row has no menu; and its role reads "Owner". The menu also needs `remote.role` to be
  // "owner", so everybody else sees plain "Can edit" text there.
  const isOwner = member.role === 'owner';
  return (
    <li class="orvu-share-row">
      <Avatar id={member.account_id} name={member.display_name} email={member.email} />
      <span class="orvu-share-person">
        <span>{member.account_id === ownId ? `${name} (you)` : name}</span>
        {name !== member.email && <span class="orvu-share-hint">{member.email}</span>}
      </span>
      {!isOwner && !member.has_key && (
        <span class="orvu-badge mod-warning" title="Waiting for the owner's app to send the key">
          Joining
        </span>
      )}
      {!isOwner && remote.role === 'owner' ? (
        <MenuButton label={`Access for ${name}`} text="Can edit" entries={memberMenu(remote.id, member)} />
      ) : (
        <span class="orvu-share-role">{isOwner ? 'Owner' : 'Can edit'}</span>
      )}
    </li>
  );
}

function InviteRow({ spaceId, invite }: { readonly spaceId: string; readonly invite: SpaceInvite }) {
  return (
    <li class="orvu-share-row mod-pending">
      <span class="orvu-avatar mod-pending" style={{ '--orvu-avatar-size': '24px' }} aria-hidden="true">
        <Icon name="mail" size={12} />
      </span>
      <span class="orvu-share-person">
        <span>{invite.email}</span>
      </span>
      <span class="orvu-badge">Pending</span>
      <MenuButton label={`Invite to ${invite.email}`} title="Invite options" entries={inviteMenu(spaceId, invite)} />
    </li>
  );
}

/** The people of a shared folder, its owner first, and then those who are invited. */
export function MemberList({ remote, ownId }: MemberListProps) {
  // Sorts a copy, because `sort` reorders in place and the array belongs to `remote`. If only b is
  // the owner, 1 - 0 = 1 puts b first; two other members give 0 and keep their order, as the sort
  // is stable.
  const members = [...remote.members].sort((a, b) => Number(b.role === 'owner') - Number(a.role === 'owner'));
  // Rows are keyed by account and by invite id. A resent invite has a new id, so it gets a new
  // row.
  return (
    <ul class="orvu-share-list" aria-label="People with access">
      {members.map((member) => (
        <MemberRow key={member.account_id} remote={remote} ownId={ownId} member={member} />
      ))}
      {remote.invites.map((invite) => (
        <InviteRow key={invite.id} spaceId={remote.id} invite={invite} />
      ))}
    </ul>
  );
}

/**
 * A component of its own, because `useMemo` can't be called inside the loop of `KeysFooter`, where
 * the number of members may change.
 */
function Fingerprint({ member: { x25519_pub, ed25519_pub } }: { readonly member: SpaceMember }) {
  // Computed again only when one of the two keys changes. The fallback text stands in for a key
  // that `keyFingerprint` fails on, so that one bad key doesn't take the list down.
  const text = useMemo(
    () => withFallback(() => keyFingerprint(x25519_pub, ed25519_pub), "Can't be read"),
    [x25519_pub, ed25519_pub],
  );
  return <dd class="orvu-mono">{text}</dd>;
}

/** Unfolds everybody's key fingerprints, to be compared by another way than this app. */
export function KeysFooter({ remote }: { readonly remote: RemoteSpace | null }) {
  // Members' fingerprints are computed only once this is true, as their components don't exist
  // before. The user's own entry comes from `keyState`, so it shows even while `remote` is null.
  const [isExpanded, setExpanded] = useState(false);
  return (
    <div class="orvu-share-footer">
      <p class="orvu-share-hint">
        People you add can edit.{' '}
        <button
          type="button"
          class="orvu-link-btn orvu-hit"
          aria-expanded={isExpanded}
          onClick={() => setExpanded(!isExpanded)}
        >
          Verify keys
        </button>
      </p>
      {isExpanded && (
        <dl class="orvu-share-keys">
          <dt>You</dt>
          <dd class="orvu-mono">{keyState.value.fingerprint ?? 'No key yet'}</dd>
          {remote?.members.map((member) => (
            <Fragment key={member.account_id}>
              <dt>{nameOf(member)}</dt>
              <Fingerprint member={member} />
            </Fragment>
          ))}
        </dl>
      )}
    </div>
  );
}
