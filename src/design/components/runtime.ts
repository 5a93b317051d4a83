/** Registers an element, unless the name is taken: the vault's own script comes first and wins. */
export function define(name: string, element: CustomElementConstructor): void {
  if (!customElements.get(name)) customElements.define(name, element);
}

/** Runs at once, or when the parser has delivered the rest of the document. */
function whenParsed(run: () => void): void {
  if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', run, { once: true });
  else run();
}

let lastId = 0;

/** An id that nothing in the document has. */
export function uid(prefix: string): string {
  do lastId += 1;
  while (document.getElementById(`${prefix}-${lastId}`));
  return `${prefix}-${lastId}`;
}

/** Sets each attribute to its value. */
export function setAttributes(element: Element, attributes: Readonly<Record<string, string>>): void {
  for (const [name, value] of Object.entries(attributes)) element.setAttribute(name, value);
}

/** A new element that style sheets find by its role. */
export function part<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  role: string,
  attributes: Readonly<Record<string, string>> = {},
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  setAttributes(element, { 'data-orvu-role': role, ...attributes });
  return element;
}

/** A button that submits no form around it. */
export function button(role: string, label: string, onClick: (event: MouseEvent) => void): HTMLButtonElement {
  const element = part('button', role, { type: 'button', class: 'orvu-badge mod-action' });
  element.textContent = label;
  element.addEventListener('click', onClick);
  return element;
}

/** Tells the app around the page that something has begun or ended to lie over all of it: its "back" closes that first. */
export function tellOverlay(): void {
  document.dispatchEvent(new Event('orvu-overlay'));
}

/** Tells the style sheet that the element has upgraded. */
export function ready(element: Element): void {
  element.setAttribute('data-orvu-ready', '');
}

/** Sets the state that style sheets see; an empty one removes it. */
export function setState(element: Element, state: string | null): void {
  if (state) element.setAttribute('data-orvu-state', state);
  else element.removeAttribute('data-orvu-state');
}

/** Mirrors an attribute onto a custom property. It is set as a value, so it can't reach a second property. */
export function knob(element: HTMLElement, attribute: string, property: string): void {
  const value = element.getAttribute(attribute);
  if (value) element.style.setProperty(property, value);
  else element.style.removeProperty(property);
}

/** The nearest element around the target of an event that matches. */
export function closestTo({ target }: Event, selector: string): Element | null {
  return target instanceof Element ? target.closest(selector) : null;
}

/** Screen readers pass over all that is inside a picture, so one that gets controls becomes a group. */
export function exposeControls(element: Element): void {
  if (element.getAttribute('role') === 'img') element.setAttribute('role', 'group');
}

/** An element that upgrades once, when it is in the document and its children have been parsed. */
export abstract class UpgradingElement extends HTMLElement {
  /** Cleared on leaving the document by elements that upgrade again when they return. */
  protected wired = false;

  connectedCallback(): void {
    whenParsed(() => {
      // An element around this one may have taken it out for the moment, to wrap it. The next connection counts then.
      if (this.wired || !this.isConnected) return;
      this.wired = true;
      this.upgrade();
    });
  }

  /** Leaves markup untouched that lacks what the element needs. */
  protected abstract upgrade(): void;
}
