/*
 * Shows a link that exists and lets the user change its password and expiry, invite viewers by
 * email or delete it. Changes of password and expiry go to the host first and then through
 * `reloadAndPublish`, which refreshes the list and starts a publication without waiting for it.
 * The parts share one `useSteps`, while the status line follows the publication state that all
 * links have in common.
 */
import { useState } from 'preact/hooks';
import { webLinkInvite, webLinkUpdate } from '../../bridge/desktop/desktopOnly';
import type { WebLink, WebLinkInvite } from '../../bridge/records/sharing';
import { TrustBadge } from '../../shared/blocks/TrustBadge';
import { TextButton } from '../../shared/controls/TextButton';
import { formatTimeAgo } from '../../shared/dates/clockTexts';
import { shortenMiddle } from '../../shared/text/shortenMiddle';
import { linkErrorText } from '../sharing/shareErrors';
import { useSteps } from '../sharing/useSteps';
import { copyQuietly, ExpirySelect, LinkSwitch, NoPasswordHint, PasswordRow } from './linkFields';
import { generateLinkPassword } from './linkPassword';
import { deleteWebLink, expiryFromDays, publishState, reloadAndPublish } from './webLinks';

interface SettingProps {
  readonly link: WebLink;
  readonly steps: ReturnType<typeof useSteps>;
}

/**
 * Has three displays: the password set here, a note that one is set but can't be shown, or the
 * hint that there is none. The switch itself follows `link.has_password`, so it turns only when
 * the reloaded list arrives.
 */
function PasswordSetting({ link, steps: { busy, step } }: SettingProps) {
  // The host never tells a password: only one that was set here can be shown.
  const [shown, setShown] = useState<string | null>(null);
  // The order matters: `shown` changes only after the host has accepted the update, so a failed
  // call never displays a password that isn't in force. Null removes the password and clears the
  // display.
  const setPassword = (password: string | null) =>
    step(async () => {
      await webLinkUpdate(link.id, { password });
      setShown(password);
      await reloadAndPublish();
    });
  const renew = () => setPassword(generateLinkPassword());
  return (
    <>
      <LinkSwitch
        label="Require password"
        checked={link.has_password}
        disabled={busy}
        onChange={(isOn) => (isOn ? renew() : setPassword(null))}
      />
      {shown !== null && <PasswordRow password={shown} onRegenerate={renew} />}
      {shown === null && link.has_password && (
        <div class="orvu-weblink-row">
          <span class="orvu-weblink-hint">Password set.</span>
          <TextButton label="New password" mods="mod-ghost" disabled={busy} onClick={renew} />
        </div>
      )}
      {shown === null && !link.has_password && <NoPasswordHint />}
    </>
  );
}

const addressesOf = (invites: readonly WebLinkInvite[]) => invites.map(({ email }) => email).join(', ');

/**
 * Takes `setMessage` from the shared steps, so its outcome appears in the message line of
 * `LinkSettings`.
 */
function MailToViewers({ link, steps: { busy, step, setMessage } }: SettingProps) {
  const [text, setText] = useState('');

  async function send(): Promise<void> {
    const emails = text.match(/[^\s,]+/g);
    if (!emails) return;
    const invites = await webLinkInvite(link.id, emails);
    const unmailed = invites.filter(({ mailed }) => !mailed);
    // Cleared only once the host has answered, so that a failed call leaves the typed addresses
    // for another try.
    setText('');
    if (unmailed.length === 0) return setMessage(`Sent to ${addressesOf(invites)}.`);
    // Only the links of the invites that weren't mailed are copied, one to a line, for the user to
    // pass on by hand.
    copyQuietly(unmailed.map(({ url }) => url).join('\n'));
    setMessage(`Couldn't email ${addressesOf(unmailed)}; the invite link is copied.`);
  }

  function submit(event: Event): void {
    event.preventDefault();
    step(send);
  }

  return (
    <>
      <form class="orvu-weblink-row" onSubmit={submit}>
        <input
          class="orvu-input mod-sm"
          inputMode="email"
          placeholder="Email to viewers"
          aria-label="Email to viewers"
          value={text}
          onInput={(event) => setText(event.currentTarget.value)}
        />
        <button type="submit" class="orvu-btn mod-sm" disabled={busy || text.trim() === ''}>
          Send
        </button>
      </form>
      <p class="orvu-weblink-hint">Emailed links open without the password.</p>
    </>
  );
}

/**
 * Busy is tested before the error because a new run keeps the former error in the state until it
 * ends; the other order would show the old failure during the retry.
 */
function statusOf({ published_at }: WebLink): { readonly state: string; readonly text: string } {
  const { busy, error } = publishState.value;
  if (busy) return { state: 'busy', text: 'Publishing…' };
  if (error) return { state: 'error', text: error };
  return {
    state: 'idle',
    text: published_at ? `Published ${formatTimeAgo(Date.parse(published_at))}` : 'Not published yet',
  };
}

/** All that can be seen and changed of a link that exists. */
export function LinkSettings({ link }: { readonly link: WebLink }) {
  // One instance for the whole panel: a step in one part disables the controls that take `busy` in
  // the others too.
  const steps = useSteps(linkErrorText);
  const status = statusOf(link);
  // The days count from the moment of picking, not from when the link was made. Picking 0 sends
  // null, which takes the expiry away.
  const setExpiry = (days: number) =>
    steps.step(async () => {
      await webLinkUpdate(link.id, { expires_at: expiryFromDays(days) });
      await reloadAndPublish();
    });
  return (
    <div class="orvu-weblink-form">
      <div class="orvu-weblink-row">
        <span class="orvu-weblink-url" title={link.url}>
          {shortenMiddle(link.url)}
        </span>
        <TextButton label="Copy link" mods="mod-primary" onClick={() => copyQuietly(link.url)} />
      </div>
      {link.status === 'expired' && <span class="orvu-badge mod-warning">Expired</span>}
      <PasswordSetting link={link} steps={steps} />
      <ExpirySelect days={0} current={link.expires_at} onPick={setExpiry} />
      {!link.public && <MailToViewers link={link} steps={steps} />}
      <p class="orvu-weblink-status" data-state={status.state}>
        {status.text}
      </p>
      {steps.message && (
        <p class="orvu-weblink-hint" role="status">
          {steps.message}
        </p>
      )}
      <TrustBadge kind="plaintext" />
      <TextButton
        label="Stop sharing to web"
        mods="mod-ghost mod-danger"
        disabled={steps.busy}
        onClick={() => steps.step(() => deleteWebLink(link.id))}
      />
    </div>
  );
}
