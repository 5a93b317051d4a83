/*
 * Shows dictated words that are still being recognised as a widget at the caret, so that they can
 * change or vanish without touching the document or its undo history. The effect carries the words
 * into the field, the field holds at most one widget, and the editor view draws its decorations
 * from there.
 */
import { StateEffect, StateField } from '@codemirror/state';
import { Decoration, type DecorationSet, EditorView } from '@codemirror/view';
import { KeyedWidget } from '../../editor/text/KeyedWidget';
import { newElement } from '../../shared/html/newElement';

/** Shows the words recognised so far at the caret; null takes them away. */
export const dictationPartial = StateEffect.define<{ readonly committed: string; readonly tentative: string } | null>();

/** Words that are only shown: they are never part of the document. */
class DictationPartialWidget extends KeyedWidget {
  constructor(
    readonly committed: string,
    readonly tentative: string,
  ) {
    super([committed, tentative]);
  }

  toDOM(): HTMLElement {
    // The space belongs to the tentative part and is there only between two parts: "see you" and
    // "soon" give " soon", while "soon" alone stays "soon".
    const gap = this.committed && this.tentative ? ' ' : '';
    const words = newElement('span', {}, this.committed);
    const tentative = newElement('span', { className: 'orvu-voice-partial-tentative' }, gap + this.tentative);
    return newElement('span', { className: 'orvu-voice-partial', ariaHidden: 'true' }, words, tentative);
  }
}

export const dictationPartialField = StateField.define<DecorationSet>({
  create: () => Decoration.none,
  update(shown, transaction) {
    // The last effect of a transaction wins. Without one (`undefined`) the widget just moves along
    // with the edits; `null`, or two empty texts, removes it.
    const words = transaction.effects.findLast((effect) => effect.is(dictationPartial))?.value;
    if (words === undefined) return shown.map(transaction.changes);
    if (!words?.committed && !words?.tentative) return Decoration.none;
    const widget = new DictationPartialWidget(words.committed, words.tentative);
    return Decoration.set(Decoration.widget({ widget, side: 1 }).range(transaction.newSelection.main.head));
  },
  provide: (field) => EditorView.decorations.from(field),
});
