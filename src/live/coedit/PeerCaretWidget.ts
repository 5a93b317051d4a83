import { KeyedWidget } from '../../editor/text/KeyedWidget';

/** Keeps a line from breaking at the caret. */
const wordJoiner = '\u2060';

/** Another person's caret. Their name shows while it is `fresh`: just after it has moved. */
export class PeerCaretWidget extends KeyedWidget {
  constructor(
    readonly hue: number,
    readonly name: string,
    readonly fresh: boolean,
  ) {
    super([hue, name, fresh]);
  }

  toDOM(): HTMLElement {
    const caret = document.createElement('span');
    const label = document.createElement('span');
    caret.className = 'orvu-peer-caret';
    label.className = 'orvu-peer-label';
    caret.append(wordJoiner, label, wordJoiner);
    this.updateDOM(caret);
    return caret;
  }

  override updateDOM(caret: HTMLElement): boolean {
    caret.style.setProperty('--orvu-presence-h', String(this.hue));
    caret.classList.toggle('is-fresh', this.fresh);
    caret.firstElementChild?.replaceChildren(this.name);
    return true;
  }
}
