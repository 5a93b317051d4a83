/*
 * Small building blocks shared by the steps of the mail wizard. They keep no state: values come in
 * as props and changes go out through callbacks.
 */
import type { ComponentProps } from 'preact';
import { Icon } from '../../shared/icons/Icon';

interface LabelledFieldProps {
  readonly label: string;
  readonly value: string;
  readonly onText: (text: string) => void;
  readonly input?: ComponentProps<'input'>;
}

/** A text field under its name. */
export function LabelledField({ label, value, onText, input }: LabelledFieldProps) {
  // The extra attributes are spread first, so the class, value and onInput set here win over the
  // same names in input. A caller listens for text through onText.
  return (
    <label class="orvu-mail-ob-field">
      <span>{label}</span>
      <input {...input} class="orvu-input" value={value} onInput={(event) => onText(event.currentTarget.value)} />
    </label>
  );
}

/** The attributes of a field for names that machines read: nothing is corrected. */
export const verbatim = { spellcheck: false, autocapitalize: 'off' } as const;

/**
 * Null and an empty text both draw nothing.
 */
export function ErrorLine({ error }: { readonly error: string | null }) {
  if (!error) return null;
  return (
    <p class="orvu-mail-ob-error" role="alert">
      {error}
    </p>
  );
}

export function Spinner() {
  return <Icon name="refresh-cw" class="orvu-spinner" />;
}

interface StepButtonProps {
  readonly label: string;
  readonly primary?: boolean;
  readonly disabled?: boolean;
  readonly busy?: boolean;
  readonly onClick: () => void;
}

/**
 * The type matters: inside a form a button without one would submit it, so Cancel in ImapForm
 * would add the account. Busy adds the spinner but doesn't disable, so callers that want both pass
 * both.
 */
export function StepButton({ label, primary, disabled, busy, onClick }: StepButtonProps) {
  return (
    <button type="button" class={primary ? 'orvu-btn mod-primary' : 'orvu-btn'} disabled={disabled} onClick={onClick}>
      {busy && <Spinner />}
      {label}
    </button>
  );
}
