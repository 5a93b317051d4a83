/*
 * Shows the sharing panels without an account: people and invites for a shared folder, and the
 * forms and settings for web links. One remote space, one local folder and one link serve as data,
 * and the ids in them have to agree for the panels to fit together.
 */
import type { RemoteSpace, SpaceMember, WebLink } from '../../../../src/bridge/records/sharing';
import { InviteForm } from '../../../../src/live/sharing/InviteForm';
import { MemberList } from '../../../../src/live/sharing/MemberList';
import { PeopleTab } from '../../../../src/live/sharing/PeopleTab';
import { CreateLinkForm } from '../../../../src/live/webLinks/CreateLinkForm';
import { LinkSettings } from '../../../../src/live/webLinks/LinkSettings';
import type { GallerySection } from '../section';

/**
 * Fills in an editor with a key, then lets the given fields win because they are spread last.
 * Account id and email come from the name, so an empty display_name still leaves a member with an
 * email to show.
 */
function member(name: string, more?: Partial<SpaceMember>): SpaceMember {
  const email = `${name.toLowerCase()}@hut.example`;
  return {
    account_id: name,
    display_name: name,
    email,
    role: 'editor',
    has_key: true,
    x25519_pub: '',
    ed25519_pub: '',
    ...more,
  };
}

/**
 * Holds an owner, an editor, a member with neither display name nor key, and an invite whose long
 * address tests the wrapping.
 */
const remote: RemoteSpace = {
  id: 'hut',
  name: 'The hut',
  role: 'owner',
  members: [member('Tomas'), member('Ines', { role: 'owner' }), member('Halina', { display_name: '', has_key: false })],
  invites: [{ id: 'roofer', email: 'the.roofer.from.over.the.pass@valley.example' }],
  wrapped: null,
};

/**
 * The id is that of the remote space above, and the prefix is the path given to InviteForm.
 */
const folder = { vault_id: 'hut', prefix: 'Hut', name: 'The hut', role: 'owner', joined_at: '' } as const;

const link: WebLink = {
  id: 'cake',
  path: 'Pear cake.md',
  status: 'active',
  public: false,
  expires_at: '2026-11-01T12:00:00.000Z',
  url: 'https://pages.orvu.example/l/7f3kq92mx0b4/pear-cake',
  has_password: true,
  published_at: '2026-10-12T09:30:00.000Z',
};

function People() {
  return (
    <div class="orvu-share-panel">
      <InviteForm path="Hut" space={folder} />
      <MemberList remote={remote} ownId="Ines" />
    </div>
  );
}

export const sharingSections: readonly GallerySection[] = [
  { title: 'Share: signed out', Samples: () => <PeopleTab path="Pear cake.md" space={null} /> },
  { title: 'Share: people and invites', Samples: People },
  { title: 'Web link: new', Samples: () => <CreateLinkForm path="Pear cake.md" onCancel={() => {}} /> },
  { title: 'Web link: published', Samples: () => <LinkSettings link={link} /> },
  {
    title: 'Web link: public and expired',
    // Changes three fields of the published link. The expiry time stays the same, so 'expired'
    // comes from the status given here.
    Samples: () => <LinkSettings link={{ ...link, public: true, has_password: false, status: 'expired' }} />,
  },
];
