/*
 * Collects what is needed to add an account by IMAP and SMTP, and sends it through
 * useImapRequests. Leaving the address field or entering the password field asks for the server
 * settings that suit the address; the answer goes into the same config state that the server rows
 * and the username field edit. Submitting sends the whole set, and onDone runs once the account is
 * added. While an add is under way the fields are locked, but a lookup leaves them open to typing.
 */
import { useRef, useState } from 'preact/hooks';
import { isMailAddress } from '../../shared/text/mailAddress';
import { liftToasts } from '../../shared/toast/toast';
import { ErrorLine, LabelledField, Spinner, StepButton, verbatim } from './formParts';
import { defaultImapConfig, ImapServerRow } from './imapServers';
import { useImapRequests } from './useImapRequests';

interface ImapFormProps {
  readonly onDone: (account: string) => void;
  readonly onCancel?: () => void;
}

/** Adds an account of any provider. The password lives here and in the one message to the runner, nowhere else. */
export function ImapForm({ onDone, onCancel }: ImapFormProps) {
  const [typedAddress, setAddress] = useState('');
  const [name, setName] = useState('');
  const [password, setPassword] = useState('');
  const [config, setConfig] = useState(defaultImapConfig);
  // The address last looked up, in lower case. It is a ref because a change to it needs no redraw.
  const lastDiscovered = useRef('');
  const { busy, error, ask } = useImapRequests({
    onDiscovered: setConfig,
    // The password is cleared here and not when the request is sent, so after a refusal it is
    // still in the field for another try.
    onAdded(account) {
      setPassword('');
      onDone(account);
    },
  });
  const { imap, smtp } = config;
  const address = typedAddress.trim();
  const username = config.username.trim();
  const disabled = busy === 'add';
  // A running lookup also blocks adding, since its answer may still change the servers. The
  // password is checked as typed, without trimming, because spaces may belong to it.
  const canAdd = !busy && isMailAddress(address) && [password, imap.host, smtp.host, username].every(Boolean);

  const discover = () => {
    if (disabled || !isMailAddress(address) || address.toLowerCase() === lastDiscovered.current) return;
    // Noted before the answer comes, so a failed lookup is not repeated until a different address
    // is looked up.
    lastDiscovered.current = address.toLowerCase();
    // The address stands in as the username at once, but a username that is already there is left
    // alone.
    if (config.username === '') setConfig({ ...config, username: address });
    ask('discover', (req) => ({ t: 'imap-discover', req, address }));
  };
  const add = (event: Event) => {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault();
    const display_name = name.trim() || address.slice(0, address.indexOf('@'));
    if (canAdd) ask('add', (req) => ({ t: 'imap-add', req, address, display_name, imap, smtp, username, password }));
  };

  return (
    <form class="orvu-mail-ob-imap" onSubmit={add}>
      <LabelledField
        label="Email"
        value={typedAddress}
        onText={setAddress}
        input={{ ...verbatim, type: 'email', autocomplete: 'email', disabled, onBlur: discover }}
      />
      <LabelledField label="Name" value={name} onText={setName} input={{ autocomplete: 'name', disabled }} />
      <div class="orvu-mail-ob-group">
        <LabelledField
          label="App password"
          value={password}
          onText={setPassword}
          input={{ type: 'password', autocomplete: 'off', disabled, onFocus: discover }}
        />
        <p class="orvu-mail-hint">Most providers need an app-specific password.</p>
      </div>
      <fieldset class="orvu-mail-ob-servers" disabled={disabled} aria-busy={busy === 'discover'}>
        <ImapServerRow
          label="IMAP"
          server={imap}
          disabled={disabled}
          onChange={(next) => setConfig({ ...config, imap: next })}
        />
        <ImapServerRow
          label="SMTP"
          server={smtp}
          disabled={disabled}
          onChange={(next) => setConfig({ ...config, smtp: next })}
        />
        <LabelledField
          label="Username"
          value={config.username}
          onText={(text) => setConfig({ ...config, username: text })}
          input={verbatim}
        />
      </fieldset>
      <ErrorLine error={error} />
      <div ref={liftToasts} class="orvu-mail-ob-footer">
        {onCancel && <StepButton label="Cancel" onClick={onCancel} />}
        <button type="submit" class="orvu-btn mod-primary" disabled={!canAdd}>
          {disabled && <Spinner />}
          Add account
        </button>
      </div>
    </form>
  );
}
