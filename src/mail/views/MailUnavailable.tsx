import { mailStore, mailStoreError } from '../../bridge/mailStore';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { mailStoreTooNewCode, mailStoreTooNewMessage, parseMailError } from '../mailErrors';
import { mailRevision } from '../mailState';
import { RestartButton } from './RunnerNotice';

/** Why no account could be read, or null when there simply is none. */
function storeFailure(): unknown {
  try {
    return mailStore()?.accounts() ? null : mailStoreError.value;
  } catch (failure) {
    return failure;
  }
}

/** Stands in for every view while the store gives no account. */
export function MailUnavailable() {
  void mailRevision.value;
  const failure = storeFailure();
  if (failure === null) {
    return <NoticeBlock icon="mail" title="No email account" body="This vault has no email accounts yet." />;
  }
  const { code, message } = parseMailError(failure);
  if (code === mailStoreTooNewCode)
    return <NoticeBlock icon="mail" title="Update orvu" body={mailStoreTooNewMessage} />;
  return <NoticeBlock icon="circle-alert" title="Email did not open" body={message} actions={<RestartButton />} />;
}
