/*
 * Sends a form in the background and reports the outcome in the page. `upgrade` finds or makes the
 * form and fills in a missing method, and an address if the element has a name. On submit,
 * `validate` runs first, then the data is read and sent by `post`, with `busy` called on either
 * side and the callout showing each stage. `isSending` turns away a second submit while one is
 * under way.
 */
import { clearError, explain, showError, warnOfMissingAction, warnOfMissingForm } from './formMessages';
import { fadeIn } from './motion';
import { part, ready, setState, UpgradingElement } from './runtime';
import { fromRoot } from './siteRoot';

type Control = HTMLElement & Pick<HTMLInputElement, 'validity' | 'validationMessage' | 'disabled' | 'type'>;

/** Whether something takes part in constraint validation. */
function isControl(target: EventTarget | null): target is Control {
  // `willValidate` is false for a disabled field, for example, so such fields are neither checked
  // nor cleared.
  return target !== null && 'willValidate' in target && target.willValidate === true;
}

/** A field named "elements" or "reset" hides the form's member of that name, so those come from the prototype. */
function controls(form: HTMLFormElement): readonly Control[] {
  // Passing the form as receiver runs the prototype's getter on this very form.
  return [...Reflect.get(HTMLFormElement.prototype, 'elements', form)].filter(isControl);
}

/** Radio buttons of one name are one question. */
const radioGroup = (control: Control): string | null =>
  control.type === 'radio' ? control.getAttribute('name') : null;

/** Shows what is wrong with each control, and puts the focus on the first. */
function validate(form: HTMLFormElement): boolean {
  const all = controls(form);
  const asked = new Set<string>();
  for (const control of all) {
    const group = radioGroup(control);
    // With three required radio buttons of one name and none chosen, the first shows the message
    // and the other two are cleared. Controls without a group are judged one by one.
    if (control.validity.valid || (group && asked.has(group))) clearError(control);
    else showError(control, control.validationMessage);
    if (group) asked.add(group);
  }
  const invalid = all.find(({ validity }) => !validity.valid);
  invalid?.focus();
  return !invalid;
}

function onInput({ target }: Event): void {
  // Typing only takes messages away; new ones wait for the next submit.
  if (!isControl(target) || !target.validity.valid) return;
  const group = radioGroup(target);
  const form = target.closest('form');
  // A choice answers the whole group, and the message may sit on another button than the one
  // pressed.
  const answered = group && form ? controls(form).filter((control) => radioGroup(control) === group) : [target];
  for (const control of answered) if (control.getAttribute('aria-invalid') === 'true') clearError(control);
}

/** The endpoint takes no multipart body. Null when no reply arrives. */
function post(address: string, data: FormData): Promise<Response | null> {
  // A file is sent as its name only, without its content.
  const fields = Array.from(data, ([name, value]) => [name, typeof value === 'string' ? value : value.name]);
  return fetch(address, {
    method: 'POST',
    headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
    body: new URLSearchParams(fields).toString(),
    credentials: 'same-origin',
  }).catch(() => null);
}

/** Posts a form without leaving the page. What was typed stays until the server has taken it. */
export class OrvuForm extends UpgradingElement {
  private readonly callout = part('p', 'status', { class: 'orvu-callout' });
  private isSending = false;

  protected upgrade(): void {
    const form = this.querySelector('form') ?? this.wrapChildren();
    if (!form.getAttribute('method')) form.setAttribute('method', 'post');
    if (!form.getAttribute('action')) {
      const name = this.getAttribute('name');
      if (name) form.setAttribute('action', fromRoot(`_orvu/form/${encodeURIComponent(name)}`));
      warnOfMissingAction(name);
    }
    // Otherwise the browser would stop an invalid form before the submit event, and `validate`
    // would never run.
    form.setAttribute('novalidate', '');
    form.addEventListener('submit', (event) => void this.onSubmit(form, event));
    form.addEventListener('input', onInput);
    ready(this);
  }

  private wrapChildren(): HTMLFormElement {
    const form = document.createElement('form');
    form.append(...this.childNodes);
    warnOfMissingForm();
    return this.appendChild(form);
  }

  private async onSubmit(form: HTMLFormElement, event: SubmitEvent): Promise<void> {
    // Has to come before the first await, since by then the browser would have begun to leave the
    // page.
    event.preventDefault();
    if (this.isSending || !validate(form)) return;
    const address = form.getAttribute('action');
    if (!address) return this.status('danger', 'This form has no address to send to.');
    // Read first: a disabled button is no part of the data.
    const data = new FormData(form, event.submitter);
    const submit = controls(form).find(({ type }) => type === 'submit');
    this.busy(form, submit, true);
    this.status('info', 'Sending…');
    const reply = await post(address, data);
    // `post` turns a failed request into null instead of throwing, so the button is freed in that
    // case, too.
    this.busy(form, submit, false);
    if (!reply) return this.status('danger', 'Could not reach the server. Check your connection and try again.');
    // `fetch` has already followed the redirect, so this is the final address. It is checked
    // before the status, so the reader goes there even if that page answered with an error.
    if (reply.redirected && reply.url) return location.assign(reply.url);
    if (!reply.ok) return this.status('danger', explain(reply.status));
    this.status('success', 'Thank you — your message was sent.');
    HTMLFormElement.prototype.reset.call(form);
  }

  private busy(form: HTMLFormElement, submit: Control | undefined, on: boolean): void {
    this.isSending = on;
    setState(this, on ? 'busy' : null);
    if (submit) submit.disabled = on;
    form.setAttribute('aria-busy', `${on}`);
  }

  private status(kind: 'danger' | 'info' | 'success', message: string): void {
    const { callout } = this;
    if (!callout.parentNode) this.append(callout);
    callout.dataset.kind = kind;
    // An alert is read out at once, while a status waits for a pause.
    callout.setAttribute('role', kind === 'danger' ? 'alert' : 'status');
    callout.textContent = message;
    fadeIn(callout, '--orvu-dur-2');
  }
}
