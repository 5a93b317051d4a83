import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { MailHeader, type MailViewProps } from './MailHeader';

/** Views that are no lists of conversations. */
export const stackedViews: readonly string[] = ['approvals', 'activity', 'drafts', 'scheduled'];

/** A header over one scrolling body. */
export function MailStackView(props: MailViewProps) {
  return (
    <div class="orvu-mail-view mod-stack">
      <MailHeader {...props} chips={false} />
      <div class="orvu-mail-stack-body orvu-scroll">
        <NoticeBlock icon="construction" title="Not here yet" body="This version can't show this kind of screen." />
      </div>
    </div>
  );
}
