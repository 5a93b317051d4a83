import { Decoration } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { TextStandIn } from '../text/KeyedWidget';
import type { PassedNode, PreviewPass } from './previewPass';

/** Words in place of their source. */
class ReadText extends TextStandIn {
  constructor(private readonly text: string) {
    super([text]);
  }

  override toDOM(): HTMLElement {
    return newElement('span', {}, this.text);
  }
}

export function showAs(pass: PreviewPass, text: string, from: number, to: number): void {
  pass.add(Decoration.replace({ widget: new ReadText(text) }), from, to);
}

/** Shows an entity such as "&amp;" as the letter that it stands for. */
export function showEntity(pass: PreviewPass, { from, to }: PassedNode): void {
  const text = new DOMParser().parseFromString(`<i>${pass.textOf({ from, to })}`, 'text/html').body.textContent;
  showAs(pass, text, from, to);
}

const markup = /<!--.*?(?:-->|$)|<\/?[a-z][^>]*>/gis;

/** Hides HTML, of which only the words are read, and the lines that hold nothing else. */
export function hideMarkup(pass: PreviewPass, node: PassedNode): void {
  const isComment = node.name.startsWith('Comment');
  for (const lineStart of pass.visibleLines(node)) {
    const line = pass.lineAt(lineStart);
    const start = Math.max(node.from, line.from);
    const text = pass.textOf({ from: start, to: Math.min(node.to, line.to) });
    const pieces = isComment ? [{ index: 0, 0: text }] : [...text.matchAll(markup)];
    for (const { index, 0: piece } of pieces) {
      const from = start + index;
      if (/^<br\b/i.test(piece)) showAs(pass, '\n', from, from + piece.length);
      else pass.hideAtRest({ from, to: from + piece.length });
    }
    const shown = isComment ? '' : text.replace(markup, '');
    if (shown.trim() === '' && line.text.trim() === text.trim() && text.trim() !== '')
      pass.addClass(lineStart, 'orvu-unread-line');
  }
}
