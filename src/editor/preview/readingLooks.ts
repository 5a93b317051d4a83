import type { Text } from '@codemirror/state';
import { Decoration } from '@codemirror/view';
import { newElement } from '../../shared/html/newElement';
import { isPlaceholder, lastEnds } from '../../shared/html/placeholders';
import { memoize } from '../../shared/memoize';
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

const endsIn = memoize((doc: Text) => lastEnds(doc.toString()), new WeakMap());

/** Hides HTML, of which only the words are read, and the lines that hold nothing else. */
export function hideMarkup(pass: PreviewPass, node: PassedNode): void {
  const isEnded = (name: string) => endsIn(pass.doc).has(name);
  for (const lineStart of pass.visibleLines(node)) {
    const line = pass.lineAt(lineStart);
    const start = Math.max(node.from, line.from);
    const text = pass.textOf({ from: start, to: Math.min(node.to, line.to) });
    const hide = (piece: string, at: number) => {
      const [from, to] = [start + at, start + at + piece.length];
      if (/^<br\b/i.test(piece)) showAs(pass, '\n', from, to);
      else pass.hideAtRest({ from, to });
      // What follows keeps its place.
      return ' '.repeat(piece.length);
    };
    const hideTag = (tag: string, at: number) =>
      isPlaceholder(line.text, start + at - line.from, isEnded) ? tag : hide(tag, at);
    const words = node.name.startsWith('Comment') ? text.replace(/^.*?(?:-->\s*|$)/s, hide) : text;
    const shown = words.replace(markup, hideTag);
    if (shown.trim() === '' && line.text.trim() === text.trim() && text.trim() !== '')
      pass.addClass(lineStart, 'orvu-unread-line');
  }
}
