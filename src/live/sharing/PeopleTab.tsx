/*
 * Chooses what the People tab shows: a card to sign in, a notice that sharing is unavailable, or
 * the people with the controls to change them. `space` is the shared folder as passed in, while
 * `remote`, with its members and invites, is looked up by vault id and may still be null. The
 * parts therefore have to cope with a space that has no `remote` yet. The signals are read while
 * rendering, so the tab redraws when they change.
 */
import { useState } from 'preact/hooks';
import type { RemoteSpace, SharedFolder } from '../../bridge/records/sharing';
import { TrustBadge } from '../../shared/blocks/TrustBadge';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { pluralize } from '../../shared/text/countTexts';
import { account } from '../../state/account';
import { openSettings } from '../../state/settings/preferences';
import { remoteSpace, sharingError, sharingUnavailable } from '../../state/sharing/sharedFolders';
import { InviteForm } from './InviteForm';
import { KeysFooter, MemberList } from './MemberList';
import { endSharingItem } from './shareActions';

interface PeopleTabProps {
  readonly path: string;
  /** The shared folder that holds the path. */
  readonly space: SharedFolder | null;
}

function SignInCard() {
  const [hasFailed, setFailed] = useState(false);
  const signIn = () => {
    try {
      // If this throws, the card stays and tells the user another way to sign in, instead of a
      // click that seems to do nothing.
      openSettings('account');
    } catch {
      setFailed(true);
    }
  };
  return (
    <div class="orvu-share-card">
      <Icon name="circle-user" size={20} />
      <p>Sign in to orvu Cloud to share with people.</p>
      <TextButton label="Sign in" mods="mod-primary" onClick={signIn} />
      {hasFailed && (
        <p class="orvu-share-hint" role="alert">
          You can't sign in from here. Sign in from the app's settings, then come back.
        </p>
      )}
    </div>
  );
}

function TrustLine({ remote }: { readonly remote: RemoteSpace | null }) {
  // Counts members who have a key, and the owner in any case. An owner, one member with a key and
  // one still joining make 2. At 0, as without a `remote`, the badge keeps its own label.
  const count = remote?.members.filter((member) => member.has_key || member.role === 'owner').length ?? 0;
  return (
    <div class="orvu-share-trust">
      <TrustBadge kind="e2ee" {...(count > 0 && { label: `Encrypted for ${pluralize(count, 'person', 'people')}` })} />
    </div>
  );
}

/** After a failure the wait goes on, since sharing is read again every minute. */
function LoadingPeople() {
  return (
    <>
      <p class="orvu-share-hint">Loading people…</p>
      {sharingError.value !== null && (
        <p class="orvu-share-hint" role="status">
          orvu Cloud can't be reached right now. They appear as soon as it answers.
        </p>
      )}
    </>
  );
}

function Foot({ space }: { readonly space: SharedFolder }) {
  // Label and action both follow from the role in `space`. `run` asks first and reports its own
  // failures, so nothing is awaited here.
  const { label, icon, run } = endSharingItem(space);
  return (
    <div class="orvu-share-foot">
      <TextButton label={label} icon={icon} mods="mod-ghost mod-danger" onClick={run} />
    </div>
  );
}

/** Who has a path, and the ways to change that. */
export function PeopleTab({ path, space }: PeopleTabProps) {
  const me = account.value;
  // Must come first: the member list below needs the account's id to mark the user's own row.
  if (!me) return <SignInCard />;
  if (sharingUnavailable.value) {
    return (
      <div class="orvu-share-card">
        <Icon name="users" size={20} />
        <p class="orvu-share-hint">Sharing isn't available on this server yet.</p>
      </div>
    );
  }
  // Null both for a path in no shared folder and for a folder whose people aren't loaded; `space
  // && !remote` below picks out the second.
  const remote = space && remoteSpace(space.vault_id);
  // An invite goes to the whole folder, not just to the path. For "Team/Plan.md" in a folder
  // shared at "Team", the hint says so; for "Team" itself it is left out. The form is there for
  // the owner, and for an unshared path, which the first invite shares.
  return (
    <>
      <TrustLine remote={remote} />
      {space && space.prefix !== path && (
        <p class="orvu-share-hint">
          Inside “{space.name}”, shared at {space.prefix || 'the vault root'}.
        </p>
      )}
      {(!space || space.role === 'owner') && <InviteForm path={path} space={space} />}
      {remote && <MemberList remote={remote} ownId={me.account_id} />}
      {space && !remote && <LoadingPeople />}
      <KeysFooter remote={remote} />
      {space && <Foot space={space} />}
    </>
  );
}
