import {
  closeSearchPanel,
  findNext,
  findPrevious,
  getSearchQuery,
  replaceAll,
  replaceNext,
  SearchQuery,
  setSearchQuery,
} from '@codemirror/search';
import type { EditorState } from '@codemirror/state';
import { type EditorView, type Panel, runScopeHandlers, type ViewUpdate } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { actOnPress, iconElement, makeIconButton } from '../../shared/icons/iconButton';
import { isImeKey } from '../../shared/keyboard';
import { findMatchLabel } from './findMatches';

type Option = 'caseSensitive' | 'regexp' | 'wholeWord';

interface Toggle {
  readonly key: Option;
  readonly button: HTMLButtonElement;
}

const options: readonly (readonly [key: Option, text: string, title: string])[] = [
  ['caseSensitive', 'Aa', 'Match case'],
  ['regexp', '.*', 'Regular expression'],
  ['wholeWord', 'ab', 'Whole word'],
];

function textInput(className: string, label: string, value: string): HTMLInputElement {
  return newElement('input', {
    type: 'text',
    className: `orvu-input mod-sm ${className}`.trimEnd(),
    placeholder: label,
    ariaLabel: label,
    value,
    autocapitalize: 'off',
    autocomplete: 'off',
    spellcheck: false,
  });
}

function textButton(className: string, text: string, action: () => void): HTMLButtonElement {
  const button = newElement('button', { type: 'button', className: `orvu-btn mod-sm ${className}` }, text);
  actOnPress(button, action);
  return button;
}

const isPressed = (button: HTMLButtonElement) => button.ariaPressed === 'true';

/** The bar for finding and replacing that stands over an editor while it searches. */
class FindPanel implements Panel {
  readonly view: EditorView;
  readonly dom: HTMLElement;
  readonly top = true;
  query: SearchQuery;
  readonly find: HTMLInputElement;
  readonly replace: HTMLInputElement;
  readonly replaceRow: HTMLElement;
  readonly count: HTMLElement;
  readonly toggles: readonly Toggle[];

  constructor(view: EditorView) {
    this.view = view;
    this.query = getSearchQuery(view.state);
    this.find = textInput('mod-search', 'Find', this.query.search);
    this.find.setAttribute('main-field', 'true');
    this.find.enterKeyHint = 'search';
    this.replace = textInput('', 'Replace', this.query.replace);
    this.count = newElement('span', { className: 'orvu-find-count', ariaLive: 'polite' });
    this.toggles = options.map(([key, text, title]) => ({ key, button: this.toggleButton(text, title) }));
    this.replaceRow = newElement(
      'div',
      { className: 'orvu-find-row' },
      this.replace,
      textButton('mod-secondary', 'Replace', () => replaceNext(view)),
      textButton('mod-secondary', 'Replace all', () => replaceAll(view)),
    );
    const findRow = newElement(
      'div',
      { className: 'orvu-find-row' },
      newElement('span', { className: 'orvu-field orvu-find-field' }, iconElement('search'), this.find),
      newElement('div', { className: 'orvu-find-options' }, this.count, ...this.toggles.map(({ button }) => button)),
      makeIconButton('chevron-up', 'Previous match', () => findPrevious(view)),
      makeIconButton('chevron-down', 'Next match', () => findNext(view)),
      makeIconButton('x', 'Close', () => closeSearchPanel(view)),
    );
    this.dom = newElement('div', { className: 'orvu-find' }, findRow, this.replaceRow);
    this.dom.addEventListener('keydown', (event) => this.keydown(event));
    for (const input of [this.find, this.replace]) input.addEventListener('input', () => this.commit());
    this.show(this.query);
    this.refresh(view.state);
  }

  mount(): void {
    this.find.select();
  }

  update(update: ViewUpdate): void {
    let asked = false;
    for (const effect of update.transactions.flatMap((transaction) => transaction.effects)) {
      if (!effect.is(setSearchQuery)) continue;
      asked = true;
      if (effect.value.eq(this.query)) continue;
      this.query = effect.value;
      this.show(this.query);
    }
    const readOnlyChanged = update.startState.readOnly !== update.state.readOnly;
    if (asked || update.docChanged || update.selectionSet || readOnlyChanged) this.refresh(update.state);
  }

  /** Puts a query into the fields. One that has the text already keeps its caret. */
  show(query: SearchQuery): void {
    if (this.find.value !== query.search) this.find.value = query.search;
    if (this.replace.value !== query.replace) this.replace.value = query.replace;
    for (const { key, button } of this.toggles) button.ariaPressed = String(query[key]);
  }

  refresh(state: EditorState): void {
    const label = findMatchLabel(state, this.query);
    this.count.textContent = label;
    this.count.classList.toggle('is-empty', label === 'No results');
    this.replaceRow.hidden = state.readOnly;
  }

  /** Makes the fields the editor's query. */
  commit(): void {
    const pressed = this.toggles.map(({ key, button }) => [key, isPressed(button)] as const);
    const { regexp = false, ...others } = Object.fromEntries(pressed);
    // A field has no line ends. Those of selected text stay until something else is searched for.
    const isSame = this.find.value === this.query.search.replace(/[\r\n]/g, '');
    const search = isSame ? this.query.search : this.find.value;
    // Only in a pattern do a backslash and the letter behind it mean something else.
    const query = new SearchQuery({ search, replace: this.replace.value, regexp, literal: !regexp, ...others });
    if (query.eq(this.query)) return;
    this.query = query;
    this.view.dispatch({ effects: setSearchQuery.of(query) });
  }

  keydown(event: KeyboardEvent): void {
    if (runScopeHandlers(this.view, event, 'search-panel')) {
      event.preventDefault();
      return;
    }
    if (event.key !== 'Enter' || isImeKey(event)) return;
    if (event.target === this.find) (event.shiftKey ? findPrevious : findNext)(this.view);
    else if (event.target === this.replace) replaceNext(this.view);
    else return;
    event.preventDefault();
  }

  private toggleButton(text: string, title: string): HTMLButtonElement {
    const button = textButton('mod-ghost orvu-find-toggle', text, () => {
      button.ariaPressed = String(!isPressed(button));
      this.commit();
    });
    button.title = title;
    button.ariaLabel = title;
    return button;
  }
}

/** Makes the panel that the editor's search opens. */
export function createFindPanel(view: EditorView): Panel {
  return new FindPanel(view);
}
