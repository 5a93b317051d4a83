import { mailStore } from '../../bridge/mailStore';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { MailWelcome } from '../accounts/MailWelcome';
import { parseMailError } from '../mailErrors';
import { mailRevision } from '../mailState';
import { RestartButton } from './RunnerNotice';

/** Stands in for every view while mail isn't set up. An open store that can't be read isn't taken for an empty one. */
export function MailUnavailable() {
  void mailRevision.value;
  try {
    mailStore()?.accounts();
    return <MailWelcome />;
  } catch (failure) {
    const { message } = parseMailError(failure);
    return <NoticeBlock icon="circle-alert" title="Email did not open" body={message} actions={<RestartButton />} />;
  }
}
