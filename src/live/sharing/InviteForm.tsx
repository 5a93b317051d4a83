/*
 * Turns the text of one field into invites: the text is split into addresses, and if none is
 * invalid they are invited together. Without a shared folder the same step first creates one, so
 * inviting may still fail with the folder already made.
 */
import { useState } from 'preact/hooks';
import type { SharedFolder } from '../../bridge/records/sharing';
import { parseEmailList } from '../../shared/text/mailAddress';
import { toast } from '../../shared/toast/toast';
import { inviteToSpace } from './invites';
import { shareFolder } from './shareActions';
import { shareErrorText } from './shareErrors';
import { missingKeyText } from './sharingKey';
import { useSteps } from './useSteps';

/** Invites people to a shared folder. A path that lies in none is shared first. */
export function InviteForm({ path, space }: { readonly path: string; readonly space: SharedFolder | null }) {
  const [text, setText] = useState('');
  const { busy, message: error, setMessage: setError, step } = useSteps(shareErrorText);

  async function invite(emails: readonly string[]): Promise<void> {
    // Null comes back after a toast, or after the callback has put the missing key's text into the
    // form.
    const spaceId = space?.vault_id ?? (await shareFolder(path, () => setError(missingKeyText)));
    if (spaceId === null) return;
    await inviteToSpace(spaceId, emails);
    // Reached only when the invites went through: a failure above leaves the typed addresses in
    // the field for another try.
    setText('');
    toast(emails.length === 1 ? `Invited ${emails[0]}` : `Invited ${emails.length} people`);
  }

  function submit(event: Event): void {
    event.preventDefault();
    const { valid, invalid } = parseEmailList(text);
    // One invalid address holds back the whole list: of two good ones and a bad one nobody is
    // invited, and the message names the bad one.
    if (invalid.length > 0) setError(`Not an email address: ${invalid.join(', ')}`);
    else if (valid.length > 0) step(() => invite(valid));
  }

  return (
    <form class="orvu-share-invite" onSubmit={submit}>
      <input
        class="orvu-input mod-sm"
        type="text"
        inputMode="email"
        autocapitalize="off"
        spellcheck={false}
        placeholder="Add people by email"
        aria-label="Add people by email"
        value={text}
        onInput={(event) => setText(event.currentTarget.value)}
      />
      <span class="orvu-share-role">Can edit</span>
      <button type="submit" class="orvu-btn mod-sm mod-primary" disabled={busy || text.trim() === ''}>
        {busy ? 'Inviting…' : 'Invite'}
      </button>
      {error && (
        <p class="orvu-share-error" role="alert">
          {error}
        </p>
      )}
    </form>
  );
}
