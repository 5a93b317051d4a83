import { button, ready, setState } from './runtime';

/** Published pages read the same key before their first paint. Without a value they follow the system. */
const storeKey = 'orvu-theme';

/** The choice last applied on this page. It is the one in force where the browser refuses its store. */
let applied = '';
let isWriteRefused = false;

function choiceInForce(): string {
  try {
    return isWriteRefused ? applied : (localStorage.getItem(storeKey) ?? '');
  } catch {
    return applied;
  }
}

function store(choice: string): void {
  try {
    if (choice) localStorage.setItem(storeKey, choice);
    else localStorage.removeItem(storeKey);
    isWriteRefused = false;
  } catch {
    isWriteRefused = true;
  }
}

function apply(choice: string): void {
  applied = choice;
  if (choice) document.documentElement.setAttribute('data-theme', choice);
  else document.documentElement.removeAttribute('data-theme');
}

/** A button that goes round the colour themes: the system's, light, dark. */
export class OrvuThemeToggle extends HTMLElement {
  private control: HTMLElement | null = null;

  connectedCallback(): void {
    this.control ??= this.appendChild(button('theme', '', () => this.cycle()));
    ready(this);
    this.render();
    window.addEventListener('storage', this.onStorage);
  }

  disconnectedCallback(): void {
    window.removeEventListener('storage', this.onStorage);
  }

  private cycle(): void {
    const choice = choiceInForce();
    const next = choice === '' ? 'light' : choice === 'light' ? 'dark' : '';
    store(next);
    apply(next);
    this.render();
  }

  /** Another window has chosen, or has cleared the store. */
  private readonly onStorage = ({ key }: StorageEvent): void => {
    if (key !== null && key !== storeKey) return;
    isWriteRefused = false;
    apply(choiceInForce());
    this.render();
  };

  private render(): void {
    const choice = choiceInForce();
    const name = choice === '' ? 'System' : choice === 'dark' ? 'Dark' : 'Light';
    this.control?.replaceChildren(name);
    this.control?.setAttribute('aria-label', `Colour theme: ${name}. Change it.`);
    setState(this, choice || 'system');
  }
}
