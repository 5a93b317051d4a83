import { type Extension, Prec } from '@codemirror/state';
import { type EditorView, keymap, type PluginValue, ViewPlugin, type ViewUpdate } from '@codemirror/view';
import { makeIconButton } from '../../shared/icons/iconButton';
import { insideWindow } from '../../shared/insideWindow';
import { ensureBodyCaret } from '../title/bodyCaret';
import { formatState } from './formatState';
import { toggleInlineMark, wrapInWikilink } from './inlineMarks';

interface FormatButton {
  readonly id: string;
  readonly label: string;
  readonly icon: string;
  readonly mark: string;
  readonly key?: string;
  /** Of `FormatState.marks`. */
  readonly bit: number;
}

export const formatButtons: readonly FormatButton[] = [
  { id: 'bold', label: 'Bold', icon: 'bold', mark: '**', key: 'Mod-b', bit: 1 },
  { id: 'italic', label: 'Italic', icon: 'italic', mark: '*', key: 'Mod-i', bit: 2 },
  { id: 'highlight', label: 'Highlight', icon: 'highlighter', mark: '==', key: 'Mod-Shift-h', bit: 16 },
  { id: 'strike', label: 'Strikethrough', icon: 'strikethrough', mark: '~~', bit: 4 },
  { id: 'code', label: 'Code', icon: 'code', mark: '`', bit: 8 },
];

export interface StylerOptions {
  /** Asked at every use. */
  readonly enabled: () => boolean;
}

/** From the selected text, and from the edges of the window. */
const gap = 8;

function stylerButton(label: string, icon: string, action: () => void): HTMLButtonElement {
  return makeIconButton(icon, label, action, 'orvu-styler-btn');
}

/** The bar over the selected text of one editor. It lies outside of it, where nothing cuts it off. */
class Styler implements PluginValue {
  private readonly bar = document.createElement('div');
  private readonly markButtons: readonly (readonly [button: HTMLButtonElement, bit: number])[];
  private paintedMarks = 0;

  constructor(
    private readonly view: EditorView,
    private readonly options: StylerOptions,
  ) {
    this.markButtons = formatButtons.map(({ label, icon, mark, bit }) => {
      const button = stylerButton(label, icon, () => void toggleInlineMark(view, mark));
      button.ariaPressed = 'false';
      return [button, bit];
    });
    this.bar.className = 'orvu-styler';
    this.bar.role = 'toolbar';
    this.bar.ariaLabel = 'Format';
    this.bar.append(
      ...this.markButtons.map(([button]) => button),
      stylerButton('Link', 'link', () => void wrapInWikilink(view)),
    );
    this.close();
    document.body.append(this.bar);
    window.addEventListener('resize', this.close);
    window.addEventListener('blur', this.close);
    document.addEventListener('scroll', this.follow, { capture: true, passive: true });
  }

  update({ selectionSet, docChanged, geometryChanged, focusChanged, state }: ViewUpdate): void {
    if (!selectionSet && !docChanged && !geometryChanged && !focusChanged) return;
    if (this.isOpen || !state.selection.main.empty) this.place();
  }

  destroy(): void {
    window.removeEventListener('resize', this.close);
    window.removeEventListener('blur', this.close);
    document.removeEventListener('scroll', this.follow, { capture: true });
    this.bar.remove();
  }

  private get isOpen(): boolean {
    return this.bar.dataset.open === 'true';
  }

  private readonly close = (): void => {
    this.bar.dataset.open = 'false';
  };

  /** The text may scroll away under the bar. */
  private readonly follow = (): void => {
    if (this.isOpen) this.place();
  };

  private place(): void {
    this.view.requestMeasure({ key: this, read: () => this.placeForSelection(), write: (place) => this.show(place) });
  }

  /** Above the selection, below it where there is no room. Null when there is nothing to format. */
  private placeForSelection(): { readonly x: number; readonly y: number } | null {
    const { view, bar } = this;
    const { from, to, empty } = view.state.selection.main;
    if (empty || !view.hasFocus || !this.options.enabled()) return null;
    const start = view.coordsAtPos(from, 1);
    const end = view.coordsAtPos(to, -1);
    if (!start || !end) return null;
    const { width, height } = bar.getBoundingClientRect();
    const middle = (Math.min(start.left, end.left) + Math.max(start.right, end.right)) / 2;
    const above = start.top - height - gap;
    return {
      x: insideWindow(middle - width / 2, width, innerWidth, gap),
      y: above > gap ? above : end.bottom + gap,
    };
  }

  private show(place: { readonly x: number; readonly y: number } | null): void {
    if (!place) {
      this.close();
      return;
    }
    this.paint(formatState.peek()?.marks ?? 0);
    this.bar.style.left = `${Math.round(place.x)}px`;
    this.bar.style.top = `${Math.round(place.y)}px`;
    this.bar.dataset.open = 'true';
  }

  private paint(marks: number): void {
    if (marks === this.paintedMarks) return;
    this.paintedMarks = marks;
    for (const [button, bit] of this.markButtons) button.ariaPressed = String((marks & bit) !== 0);
  }
}

/** The keys of the formats. Where they are off, others may have the key; the native formatting of `contenteditable` never does. */
export function formatKeys({ enabled }: StylerOptions): Extension {
  return Prec.high(
    keymap.of(
      formatButtons.flatMap(({ key, mark }) => {
        const run = (view: EditorView) => enabled() && ensureBodyCaret(view) && toggleInlineMark(view, mark);
        return key ? [{ key, run, preventDefault: true }] : [];
      }),
    ),
  );
}

/** A bar over the selected text with its formats, and their keys. */
export function stylerExtension(options: StylerOptions): Extension {
  return [ViewPlugin.define((view) => new Styler(view, options)), formatKeys(options)];
}
