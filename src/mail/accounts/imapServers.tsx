/*
 * Edits the address, port and security of one mail server, and holds the settings a new account
 * starts with. The row keeps no state of its own: each edit calls onChange with a full copy of the
 * server in which one field is replaced, and the parent passes the result back in.
 */
import type { ImapConfig, ImapServer } from '../../bridge/records/mail';
import { SelectSetting } from '../../shared/controls/SelectSetting';
import { verbatim } from './formParts';

/**
 * The empty hosts and username keep ImapForm from submitting until they are filled. The empty
 * username also lets it put the typed address there.
 */
export const defaultImapConfig: ImapConfig = {
  imap: { host: '', port: 993, security: 'tls' },
  smtp: { host: '', port: 587, security: 'starttls' },
  username: '',
};

const securityOptions = [
  { id: 'tls', label: 'TLS' },
  { id: 'starttls', label: 'STARTTLS' },
  { id: 'plain', label: 'Plain' },
] as const;

/** No encryption is offered only for this device itself, or where it is set already. */
function securityOptionsFor({ host, security }: ImapServer) {
  const isLoopback = /^(127(\.\d{1,3}){3}|::1|\[::1\]|localhost)$/i.test(host);
  // A server already set to "plain" keeps that option, as the select would otherwise have no entry
  // for its present value.
  return securityOptions.filter(({ id }) => id !== 'plain' || isLoopback || security === 'plain');
}

interface ImapServerRowProps {
  readonly label: string;
  readonly server: ImapServer;
  readonly disabled: boolean;
  readonly onChange: (server: ImapServer) => void;
}

export function ImapServerRow({ label, server, disabled, onChange }: ImapServerRowProps) {
  // Emptying the field gives NaN, which is ignored: the server keeps its last port and never holds
  // one that isn't a number.
  const setPort = (text: string) => {
    const port = Number.parseInt(text, 10);
    if (Number.isFinite(port)) onChange({ ...server, port });
  };
  return (
    <div class="orvu-mail-ob-field mod-server">
      <span>{label}</span>
      <input
        {...verbatim}
        class="orvu-input"
        inputMode="url"
        aria-label={`${label} host`}
        disabled={disabled}
        value={server.host}
        onInput={(event) => onChange({ ...server, host: event.currentTarget.value.trim() })}
      />
      <input
        type="number"
        class="orvu-input"
        min={1}
        max={65535}
        aria-label={`${label} port`}
        disabled={disabled}
        value={server.port}
        onInput={(event) => setPort(event.currentTarget.value)}
      />
      <SelectSetting
        label={`${label} security`}
        disabled={disabled}
        value={server.security}
        options={securityOptionsFor(server)}
        onPick={(security) => onChange({ ...server, security })}
      />
    </div>
  );
}
