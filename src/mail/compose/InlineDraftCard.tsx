import type { MailThread } from '../../bridge/records/mail';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { confirmDiscardDraft } from '../drafts/discardDraft';

interface InlineDraftCardProps {
  readonly draft: MailThread['drafts'][number];
  readonly onEdit: () => void;
}

const snippetLength = 140;

/** An unsent draft, below the messages of its conversation. */
export function InlineDraftCard({ draft, onEdit }: InlineDraftCardProps) {
  return (
    <div class="orvu-mail-draft-card">
      <Icon name="pencil-line" />
      <strong>Draft · {draft.origin}</strong>
      <TextButton label="Edit" onClick={onEdit} />
      <TextButton label="Discard" mods="mod-ghost" onClick={() => void confirmDiscardDraft(draft.key)} />
      <span class="orvu-mail-snippet">{draft.bodyMd.slice(0, snippetLength)}</span>
    </div>
  );
}
