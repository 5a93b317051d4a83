/*
 * Renders the form that makes a web link for a path. The choices of password and expiry stay in
 * local state until the publish button runs `publish` through `step`. That sends them to the host
 * by way of `withStepUp`, then either reloads the shared list of links or shows the error as an
 * alert.
 */
import { useState } from 'preact/hooks';
import { webLinkCreate } from '../../bridge/desktop/desktopOnly';
import { errorText } from '../../bridge/hostErrors';
import type { WebLinkOptions } from '../../bridge/records/sharing';
import { TextButton } from '../../shared/controls/TextButton';
import { type StepUpResult, withStepUp } from '../../state/oneTimeCode';
import { linkErrorText } from '../sharing/shareErrors';
import { useSteps } from '../sharing/useSteps';
import { ExpirySelect, LinkSwitch, NoPasswordHint, PasswordRow } from './linkFields';
import { generateLinkPassword } from './linkPassword';
import { expiryFromDays, reloadAndPublish } from './webLinks';

/**
 * Answers a failure as a value instead of throwing it, so that `publish` can read the outcome from
 * `result.ok`.
 */
async function tryToCreate(path: string, options: WebLinkOptions): Promise<StepUpResult> {
  try {
    await webLinkCreate(path, options);
    return { ok: true };
  } catch (error) {
    // `totp_invalid` is looked for first and so wins if the text holds both; with neither, the
    // code stays undefined.
    const code = ['totp_invalid', 'totp_required'].find((known) => errorText(error).includes(known));
    return { ok: false, code, error: linkErrorText(error) };
  }
}

/** Makes the web link of a path. */
export function CreateLinkForm({ path, onCancel }: { readonly path: string; readonly onCancel: () => void }) {
  // The initializer is a function, so a password is drawn on the first render only and not again
  // on later ones.
  const [password, setPassword] = useState(() => generateLinkPassword());
  const [needsPassword, setNeedsPassword] = useState(true);
  const [days, setDays] = useState(0);
  const { busy, message: error, setMessage: setError, step } = useSteps(linkErrorText);

  async function publish(): Promise<void> {
    // Switching the password off sends null but leaves the drawn one in state, so switching it on
    // again shows the same one. Without a code the `totp` key is left out altogether.
    const attempt = (totp?: string) =>
      tryToCreate(path, {
        password: needsPassword ? password : null,
        expires_at: expiryFromDays(days),
        ...(totp !== undefined && { totp }),
      });
    const result = await withStepUp(attempt, { upfront: false });
    if (result.ok) await reloadAndPublish();
    else setError(result.error ?? '');
  }

  return (
    <div class="orvu-weblink-form">
      <LinkSwitch label="Require password" checked={needsPassword} onChange={setNeedsPassword} />
      {needsPassword ? (
        <PasswordRow password={password} onRegenerate={() => setPassword(generateLinkPassword())} />
      ) : (
        <NoPasswordHint />
      )}
      <ExpirySelect days={days} onPick={setDays} />
      {error && (
        <p class="orvu-weblink-error" role="alert">
          {error}
        </p>
      )}
      <div class="orvu-weblink-row mod-end">
        <TextButton label="Cancel" mods="mod-ghost" disabled={busy} onClick={onCancel} />
        <TextButton
          label={busy ? 'Creating…' : 'Publish link'}
          mods="mod-primary"
          disabled={busy}
          onClick={() => step(publish)}
        />
      </div>
    </div>
  );
}
