import { MailHtmlFrame } from '../body/MailHtmlFrame';
import { mailRevision } from '../mailState';
import { useMailRequest } from '../useMailStore';

const cardClass = 'orvu-mail-compose-preview';

/** A draft as the host would send it. */
export function DraftPreview({ draftKey }: { readonly draftKey: string }) {
  const { answer, error } = useMailRequest((store) => store.renderDraft(draftKey), [draftKey, mailRevision.value]);
  if (error !== undefined) return <p class="orvu-mail-compose-error">{error}</p>;
  if (!answer) return <div class={`${cardClass} orvu-mail-frame-card`} />;
  return <MailHtmlFrame html={answer.html} title="Preview" class={cardClass} />;
}
