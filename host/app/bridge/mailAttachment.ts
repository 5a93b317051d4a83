import type { MailPartRef, MailThread } from '../../../src/bridge/records/mail';
import { fromBase64 } from '../../core/base64';
import { partType } from '../../core/mail/partType';
import type { BridgeContext } from './bridgeContext';

/** A file of a mail. It has a media type only where a browser may show it. */
export function mailAttachment({ call }: BridgeContext, { message, part }: MailPartRef): File {
  const bytes = fromBase64(String(call('host.mail', ['attachment', [message, part]])));
  const key = call('host.mail', ['messageThread', [message]]);
  const thread = call('host.mail', ['thread', [key]]) as MailThread | null;
  const attachments = thread?.messages.find((candidate) => candidate.key === message)?.attachments;
  const name = attachments?.find((candidate) => candidate.part === part)?.filename ?? '';
  return new File([bytes.slice()], name || 'attachment', { type: partType(name) ?? '' });
}
