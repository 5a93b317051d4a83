/*
 * Shows the mail parts without a mail account: rows, message bodies, the compose form, an
 * approval, the provider step and an empty inbox. They are fed with fixed records and, where they
 * ask for handlers, mostly with one that does nothing. Only the recipients of the mail being
 * written are live state. The section list stands at the end and wraps the parts that need props
 * in small functions.
 */
import { useState } from 'preact/hooks';
import type { MailAddress, MailApproval } from '../../../../src/bridge/records/mail';
import { ProviderStep } from '../../../../src/mail/accounts/ProviderStep';
import { ApprovalCard } from '../../../../src/mail/approvals/ApprovalCard';
import { RemoteImagesBanner } from '../../../../src/mail/body/MailBody';
import { MailHtmlFrame } from '../../../../src/mail/body/MailHtmlFrame';
import { MailPlainText } from '../../../../src/mail/body/MailPlainText';
import { ComposeFooter } from '../../../../src/mail/compose/ComposeFooter';
import { RecipientField } from '../../../../src/mail/compose/RecipientField';
import { FileChip } from '../../../../src/mail/compose/RemovableChip';
import type { MailListRow } from '../../../../src/mail/list/mailRows';
import { ThreadRow } from '../../../../src/mail/list/ThreadRow';
import { SnoozePicker } from '../../../../src/mail/operations/SnoozePicker';
import { MailEmptyState } from '../../../../src/mail/views/MailEmptyState';
import { realMails } from '../realMails';
import type { GallerySection } from '../section';

const nothing = () => {};
const handlers = {
  onOpen: nothing,
  onCheck: nothing,
  onArchive: nothing,
  onTrash: nothing,
  onToggleRead: nothing,
  onSnooze: nothing,
};

/**
 * The base from which all rows are made; a state below names only what differs. Date.UTC counts
 * months from zero, so the 2 means March.
 */
const plainRow: MailListRow = {
  key: 't_1',
  thread: 't_1',
  account: 'acc_home',
  subject: 'Seed swap on Wednesday',
  snippet: 'I have far too many beans and the black hollyhocks.',
  date: Date.UTC(2024, 2, 5),
  unread: false,
  count: 1,
  starred: false,
  hasAttachments: false,
  participants: [{ name: 'Mira Lind', addr: 'mira@post.example' }],
  draft: null,
  needsApproval: false,
};

/**
 * The place in this list matters too: Rows puts the cursor on index 0 and the check mark on index
 * 2, the row with a draft. Inserting a state before that moves the check mark to another row.
 */
const rowStates: readonly Partial<MailListRow>[] = [
  {},
  { unread: true, count: 4, starred: true, hasAttachments: true },
  { draft: 'user' },
  { needsApproval: true },
];

/**
 * Lays a state over the plain row, so the second one becomes unread and starred with a count of 4
 * but keeps subject and sender. The key is the state as JSON, which works as long as no two states
 * are equal. Even rows get hue 150 and odd ones 260.
 */
function Rows() {
  return (
    <div class="orvu-mail-list" role="listbox" aria-label="Conversations">
      {rowStates.map((state, index) => (
        <ThreadRow
          key={JSON.stringify(state)}
          row={{ ...plainRow, ...state }}
          active={false}
          cursor={index === 0}
          checked={index === 2}
          leaving={false}
          closingUp={false}
          hue={index % 2 === 0 ? 150 : 260}
          me={new Set()}
          {...handlers}
        />
      ))}
    </div>
  );
}

const words = 'The list is at https://seeds.example/list.\n\n';

function Body() {
  // The quote begins right after the first part, so the length of that part is its offset: 44
  // characters, two line breaks included, which makes index 44 the > sign. Derived this way, it
  // stays right when the words change.
  return (
    <div>
      <RemoteImagesBanner count={3} from="news@seeds.example" onLoad={nothing} />
      <MailPlainText text={`${words}> Which seeds do you have?`} quoteAt={words.length} />
    </div>
  );
}

/**
 * The second entry has no name and no valid address, to show how the field draws a recipient that
 * cannot be written to.
 */
const recipients: readonly MailAddress[] = [{ name: 'Priya', addr: 'priya@post.example' }, { addr: 'no address' }];

/**
 * Recipients can be added and removed, since the field gets its list back through setTo. File,
 * status and buttons are fixed.
 */
function Writing() {
  const [to, setTo] = useState(recipients);
  return (
    <div class="orvu-mail-compose">
      <div class="orvu-mail-compose-row">
        <RecipientField label="To" value={to} onChange={setTo} onTyped={nothing} />
      </div>
      <div class="orvu-mail-actions">
        <FileChip file={{ filename: 'Seed list.pdf', size: 48_000 }} onRemove={nothing} />
      </div>
      <ComposeFooter
        canSend
        preview={false}
        status="Saved"
        onSend={nothing}
        onPreview={nothing}
        onOpenInTab={null}
        onDiscard={nothing}
      />
    </div>
  );
}

function Approval() {
  const approval: MailApproval = {
    key: 'ap_1',
    draft: 'd_1',
    account: 'acc_home',
    requestedBy: 'helper',
    requestedAt: Date.now() - 30 * 60_000,
    summary: { to: ['mira@post.example'], cc: ['priya@post.example'], subject: 'Re: Seed swap on Wednesday' },
  };
  return <ApprovalCard approval={approval} />;
}

function Providers() {
  return (
    <div class="orvu-mail-ob">
      <ProviderStep unconfigured={{ microsoft: 'Not available in this version' }} onAuth={nothing} onImap={nothing} />
    </div>
  );
}

/**
 * Goes through a record of HTML by name; the name is caption and key, and each mail gets a frame
 * of its own.
 */
function RealMails() {
  return Object.entries(realMails).map(([name, html]) => (
    <div key={name}>
      <p class="orvu-mail-hint">{name}</p>
      <MailHtmlFrame html={html} />
    </div>
  ));
}

export const mailSections: readonly GallerySection[] = [
  { title: 'Mail rows', Samples: Rows },
  { title: 'Mail body', Samples: Body },
  { title: 'Mails as others write them', Samples: RealMails },
  { title: 'Snooze picker', Samples: () => <SnoozePicker onPick={nothing} /> },
  { title: 'Writing a mail', Samples: Writing },
  { title: 'A mail that waits for approval', Samples: Approval },
  { title: 'Adding a mail account', Samples: Providers },
  { title: 'An empty inbox', Samples: () => <MailEmptyState kind="inbox" /> },
];
