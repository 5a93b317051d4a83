import { EditorView } from '@codemirror/view';
import { render } from 'preact';
import { errorText } from '../../bridge/hostErrors';
import { widgetClass } from '../../editor/preview/previewClasses';
import type { Embed, EmbedView } from '../../editor/widgets/embedViews';
import { newElement } from '../../shared/html/newElement';
import { baseName } from '../../shared/pathParts';
import type { BaseSourceOptions } from '../BaseView';
import { askForBase } from '../selectView';
import { embedHead } from './embedHead';

type Screens = typeof import('./createBaseElement');
let screens: Screens | null = null;

/** Fetches the script of the views. Notes then draw their bases at once, and nothing moves below them. */
export async function fetchBaseViews(): Promise<void> {
  screens ??= await import('./createBaseElement');
}

const drawn = new Map<HTMLElement, DrawnBase>();

/** A base in a note, from its drawing until its end. */
class DrawnBase {
  private readonly host = newElement('div', { className: 'orvu-base-host' });
  /** Texts that the fence had before and after the view wrote it. Between them, as by undo, the view keeps its state. */
  private readonly written = new Set<string>();

  constructor(
    private readonly element: HTMLElement,
    private embed: Embed,
    readonly editor: EditorView | null,
  ) {
    const { path } = embed;
    element.classList.add('is-base');
    element.append(embedHead('layout-grid', path === null ? 'base' : baseName(path), path), this.host);
  }

  show(): void {
    const { path, text, notePath } = this.embed;
    this.host.classList.toggle('is-loading', !screens);
    if (screens) screens.mountBaseView(this.host, path ?? text, notePath, this.sourceOptions(screens));
    else void this.load();
  }

  take(embed: Embed): boolean {
    const isKnown = embed.text === this.embed.text || this.written.has(embed.text);
    if (!isKnown || embed.path !== this.embed.path || embed.notePath !== this.embed.notePath) return false;
    this.embed = embed;
    this.show();
    return true;
  }

  end(): void {
    drawn.delete(this.element);
    const unmount = () => render(null, this.host);
    // The editor is in the midst of an update, and a cell that is being typed in writes when it goes.
    if (this.element.isConnected) queueMicrotask(unmount);
    // Out of sight nobody types, and a change of the vault would have it worked out once more.
    else unmount();
  }

  private async load(): Promise<void> {
    try {
      await fetchBaseViews();
      if (drawn.has(this.element)) this.show();
    } catch (error) {
      this.host.replaceWith(newElement('div', { className: widgetClass.viewNote }, `view failed: ${errorText(error)}`));
    }
  }

  private sourceOptions({ rewriteFence }: Screens): BaseSourceOptions {
    const { editor, element, written } = this;
    const { path, text } = this.embed;
    if (path !== null || !editor || editor.state.readOnly) return {};
    return {
      onSource: (source) => rewriteFence(editor, element, text, source, (body) => written.add(text).add(body)),
      onEditSource() {
        editor.dispatch({ selection: { anchor: editor.posAtDOM(element) }, scrollIntoView: true });
        editor.focus();
      },
    };
  }
}

/** Shows ".base" files. */
export const QueryViewWidget: EmbedView = {
  isLive: true,
  prefetch: ({ path, text, notePath }) => askForBase(path ?? text, notePath),
  draw(element, embed, editor) {
    const base = new DrawnBase(element, embed, editor);
    drawn.set(element, base);
    base.show();
    return () => base.end();
  },
  redraw: (element, embed) => drawn.get(element)?.take(embed) ?? false,
};

/** Shows "base" fences. What their views change is a change of the note, which the editor's keys undo. */
export const baseFenceView: EmbedView = { ...QueryViewWidget, keepsEvent: (event) => !isUndoKey(event) };

function isUndoKey(event: Event): boolean {
  if (!(event instanceof KeyboardEvent) || !(event.metaKey || event.ctrlKey) || event.altKey) return false;
  const isInField = event.target instanceof Element && event.target.matches('input, textarea, select');
  return /^[zy]$/i.test(event.key) && !isInField;
}

/** Has the fences of an editor be editable just as long as its text is. */
export const followReadOnly = EditorView.updateListener.of(({ startState, state, view }) => {
  if (startState.readOnly === state.readOnly) return;
  for (const base of drawn.values()) if (base.editor === view) base.show();
});
