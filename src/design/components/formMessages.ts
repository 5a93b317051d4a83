import { part, uid } from './runtime';

/** What the message follows: the words of a box to tick come after the box. */
function captioned(control: Element): Element {
  return (control.matches('[type="checkbox"], [type="radio"]') && control.closest('label')) || control;
}

function messageAfter(control: Element): Element | null {
  const { nextElementSibling: next } = captioned(control);
  return next?.getAttribute('data-orvu-role') === 'field-error' ? next : null;
}

/** Says next to a control why it is invalid. */
export function showError(control: Element, text: string): void {
  const message =
    messageAfter(control) ?? part('span', 'field-error', { class: 'orvu-caption', id: uid('orvu-field-error') });
  message.textContent = text;
  captioned(control).after(message);
  control.setAttribute('aria-invalid', 'true');
  control.setAttribute('aria-describedby', message.id);
}

/** Takes back what `showError` said. */
export function clearError(control: Element): void {
  control.removeAttribute('aria-invalid');
  messageAfter(control)?.remove();
}

/** What a refusal of the server means to the reader. */
export function explain(code: number): string {
  if (code === 404) return 'This form is not accepting messages yet (404). Nothing was sent.';
  if (code === 429) return 'Too many messages have been sent from here just now. Please try again in a minute.';
  if (code === 400 || code === 422) return `The server could not read this submission (${code}). Nothing was sent.`;
  return `The message could not be sent (error ${code}). Nothing was sent.`;
}

/** Tells the author that the fields stand in no form. */
export function warnOfMissingForm(): void {
  console.warn(
    '<orvu-form> has no <form> child, so it does not work without scripting. Wrap the fields in <form method="post">.',
  );
}

/** Tells the author that the form has no address of its own. */
export function warnOfMissingAction(name: string | null): void {
  console.warn(
    `<orvu-form${name ? ` name="${name}"` : ''}> has no action, so it does not work without scripting. ` +
      `Write action="{{site.home}}_orvu/form/${name || '<name>'}" on the form.`,
  );
}
