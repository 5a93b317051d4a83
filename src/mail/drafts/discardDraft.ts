import { confirm } from '../../shared/dialog/dialogState';
import { changeMail } from '../changeMail';
import { forgetDraftSave } from './draftSaving';

/** False after a toast; the draft then keeps its unsaved changes too. */
function discardMailDraft(key: string): boolean {
  return changeMail((store) => {
    store.discardDraft(key);
    forgetDraftSave(key);
  });
}

/** Asks first. Answers whether the draft is gone. */
export async function confirmDiscardDraft(key: string): Promise<boolean> {
  const question = { title: 'Discard this draft?', body: '', confirmLabel: 'Discard', destructive: true };
  return (await confirm(question)) && discardMailDraft(key);
}
