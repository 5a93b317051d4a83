import { useId, useLayoutEffect, useState } from 'preact/hooks';
import type { MailDraftPatch } from '../../bridge/records/mail';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { TextButton } from '../../shared/controls/TextButton';
import { keepFocus } from '../../shared/focus';
import { isImeKey } from '../../shared/keyboard';
import { sendableMailAccounts } from '../drafts/createMailDraft';
import type { DraftCopy } from '../drafts/mergeDraft';
import { mailAccountById } from '../mailState';
import { AccountHueDot } from '../views/MailAccountChip';
import { RecipientField } from './RecipientField';

interface FromRowProps {
  readonly copy: DraftCopy;
  readonly edit: (patch: MailDraftPatch) => void;
}

interface ComposeFieldsProps extends FromRowProps {
  /** Told of the address that is being typed, in whichever field. */
  readonly onTyped: (text: string) => void;
  /** Enter in the last field. */
  readonly onDone: () => void;
}

const copyRows = [
  { field: 'cc', label: 'Cc' },
  { field: 'bcc', label: 'Bcc' },
] as const;

function FromRow({ copy, edit }: FromRowProps) {
  const senders = sendableMailAccounts();
  if (senders.length <= 1) return null;
  const options = senders.map(({ id, displayName, address }) => ({ id, label: `${displayName} <${address}>` }));
  return (
    <div class="orvu-mail-compose-row mod-from">
      <span class="orvu-mail-compose-label">From</span>
      <AccountHueDot hue={mailAccountById(copy.account)?.hue ?? 0} />
      <SelectSetting label="From" value={copy.account} options={options} onPick={(account) => edit({ account })} />
    </div>
  );
}

/** Sender, recipients and subject. The rows Cc and Bcc stay once they were shown. */
export function ComposeFields({ copy, edit, onTyped, onDone }: ComposeFieldsProps) {
  const subjectId = useId();
  const [shown, setShown] = useState({ cc: false, bcc: false });
  const [asked, setAsked] = useState<string | null>(null);
  const cc = shown.cc || copy.cc.length > 0;
  const bcc = shown.bcc || copy.bcc.length > 0;
  useLayoutEffect(() => setShown({ cc, bcc }), [cc, bcc]);
  return (
    <div>
      <FromRow copy={copy} edit={edit} />
      <div class="orvu-mail-compose-row">
        <RecipientField
          label="To"
          value={copy.to}
          onChange={(to) => edit({ to })}
          onTyped={onTyped}
          autoFocus={copy.to.length === 0}
        />
        {copyRows
          .filter(({ field }) => !shown[field])
          .map(({ field, label }) => (
            <TextButton
              key={field}
              label={label}
              mods="mod-ghost"
              onClick={() => {
                setShown({ ...shown, [field]: true });
                setAsked(field);
              }}
            />
          ))}
      </div>
      {copyRows
        .filter(({ field }) => shown[field])
        .map(({ field, label }) => (
          <div key={field} class="orvu-mail-compose-row">
            <RecipientField
              label={label}
              value={copy[field]}
              onChange={(value) => edit({ [field]: value })}
              onTyped={onTyped}
              autoFocus={field === asked}
            />
          </div>
        ))}
      <div class="orvu-mail-compose-row">
        <label class="orvu-mail-compose-label" for={subjectId} onMouseDown={keepFocus}>
          Subject
        </label>
        <input
          id={subjectId}
          class="orvu-mail-compose-input"
          dir="auto"
          autocomplete="off"
          value={copy.subject}
          enterkeyhint="next"
          onInput={(event) => edit({ subject: event.currentTarget.value })}
          onKeyDown={(event) => {
            if (event.key !== 'Enter' || isImeKey(event) || event.ctrlKey || event.metaKey) return;
            event.preventDefault();
            onDone();
          }}
        />
      </div>
    </div>
  );
}
