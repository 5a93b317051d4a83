import { linkedIn } from './fragment';
import { fadeIn } from './motion';
import { button, part, ready, setAttributes, UpgradingElement, uid } from './runtime';

interface Tab {
  readonly control: HTMLElement;
  readonly panel: Element;
}

/** Where each key leads from a tab. Past either end comes the other one. */
const moves = new Map<string, (index: number) => number>([
  ['ArrowRight', (index) => index + 1],
  ['ArrowDown', (index) => index + 1],
  ['ArrowLeft', (index) => index - 1],
  ['ArrowUp', (index) => index - 1],
  ['Home', () => 0],
  ['End', () => -1],
]);

function firstShown(panels: readonly Element[]): number {
  const linked = panels.findIndex(linkedIn);
  const chosen = panels.findLastIndex((panel) => panel.hasAttribute('selected'));
  return linked >= 0 ? linked : Math.max(0, chosen);
}

/** Shows one `orvu-tab` child at a time, behind a strip of their labels. */
export class OrvuTabs extends UpgradingElement {
  private tabs: readonly Tab[] = [];
  private strip: HTMLElement | null = null;
  private isQueued = false;

  disconnectedCallback(): void {
    window.removeEventListener('hashchange', this.fromHash);
  }

  override connectedCallback(): void {
    window.addEventListener('hashchange', this.fromHash);
    super.connectedCallback();
  }

  protected upgrade(): void {
    this.sync();
  }

  /** A link may lead to something in a closed panel, where the browser finds no place to go to. */
  private readonly fromHash = (): void => {
    const index = this.tabs.findIndex(({ panel }) => panel.hasAttribute('hidden') && linkedIn(panel));
    const panel = this.tabs[index]?.panel;
    if (!panel) return;
    this.select(index, false);
    linkedIn(panel)?.scrollIntoView();
  };

  /** Builds the strip anew, once for all the requests of a task. */
  sync(): void {
    if (!this.isConnected || this.isQueued) return;
    this.isQueued = true;
    queueMicrotask(() => this.build());
  }

  private build(): void {
    this.isQueued = false;
    const panels = [...this.querySelectorAll(':scope > orvu-tab')];
    const [first] = panels;
    if (!this.isConnected || !first) return;
    const label = this.getAttribute('label');
    this.strip?.remove();
    this.strip = part('div', 'tablist', { class: 'orvu-row', role: 'tablist', ...(label && { 'aria-label': label }) });
    this.tabs = panels.map((panel, index) => this.tabFor(panel, index));
    this.strip.append(...this.tabs.map(({ control }) => control));
    first.before(this.strip);
    ready(this);
    this.select(firstShown(panels), false);
  }

  private tabFor(panel: Element, index: number): Tab {
    panel.id ||= uid('orvu-tabpanel');
    const control = button('tab', panel.getAttribute('label') || `Tab ${index + 1}`, () => this.select(index, true));
    control.addEventListener('keydown', (event) => this.onKey(index, event));
    setAttributes(control, { id: uid('orvu-tab'), role: 'tab', 'aria-controls': panel.id });
    setAttributes(panel, { role: 'tabpanel', 'aria-labelledby': control.id, tabindex: '0' });
    return { control, panel };
  }

  private select(index: number, focus: boolean): void {
    for (const [at, { control, panel }] of this.tabs.entries()) {
      const isSelected = at === index;
      control.setAttribute('aria-selected', `${isSelected}`);
      control.tabIndex = isSelected ? 0 : -1;
      control.classList.toggle('mod-accent', isSelected);
      panel.toggleAttribute('hidden', !isSelected);
      if (isSelected && focus) control.focus();
      if (isSelected) fadeIn(panel, '--orvu-dur-2');
    }
  }

  private onKey(index: number, event: KeyboardEvent): void {
    const move = moves.get(event.key);
    if (!move) return;
    event.preventDefault();
    this.select((move(index) + this.tabs.length) % this.tabs.length, true);
  }
}

/** A panel of `orvu-tabs`. One that is added later gets its place in the strip. */
export class OrvuTab extends HTMLElement {
  connectedCallback(): void {
    // The class of the parent may come from the vault's own script.
    const { parentElement: parent } = this;
    if (parent?.localName === 'orvu-tabs' && 'sync' in parent && typeof parent.sync === 'function') parent.sync();
  }
}
