import type { MailControlMessage } from '../bridge/records/mail';
import { mailControl } from '../bridge/services/mail';
import { answerOrRefusal } from './mailErrors';

/** Whether the runner took the message. Never rejects. */
export async function sendMailControl(message: MailControlMessage): Promise<boolean> {
  return (await answerOrRefusal(mailControl(message))).ok;
}
