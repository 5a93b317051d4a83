import { EditorView, ViewPlugin, type ViewUpdate, WidgetType } from '@codemirror/view';
import { effect, untracked } from '@preact/signals';
import { BoundedCache } from '../../shared/boundedCache';
import { newElement } from '../../shared/html/newElement';
import { wholeVault } from '../../state/vault/cacheUntilChange';
import { widgetClass } from '../preview/previewClasses';
import { anchorOnWidgetResize, type HeightChange } from '../text/scrollAnchoring';
import { GuardedWidget } from './GuardedWidget';
import type { WidgetSpec } from './scanWidgets';

/** Heights that constructs were last drawn with, by their source: the text stays where it is when they come back. */
const heights = new BoundedCache<string, number>(2000);

/** Pixels that a construct may need that was never drawn. */
const guesses: Readonly<Record<string, (lines: number) => number>> = {
  Table: (lines) => 37 * (lines - 1),
  FencedCode: () => 300,
  Image: () => 200,
  Embed: () => 200,
};

/** A drawing that is lower than its source keeps the height of so many lines: more would look like a hole in the text. */
const mostKeptLines = 4;

/** A drawing that was seen before has loaded by then. */
const loadingMs = 2000;

/** Looks of the box that the editor's measuring and the place of the text depend on. */
export const hostTheme = EditorView.baseTheme({
  [`.${widgetClass.block}, .orvu-w-in-text`]: { minHeight: 'max(var(--lines, 0) * 1lh, var(--height, 0px))' },
  // Behind the marks of a quote or a list item.
  '.orvu-w-in-text': { display: 'inline-block', width: '100%', verticalAlign: 'top' },
});

/** Markup with `orvu-*` elements as it is before they upgrade, which they do as soon as they are in the document. */
function markupToUpgrade(content: HTMLElement): string | null {
  const html = content.outerHTML;
  return html.includes('<orvu-') ? html : null;
}

/** What stands in a box now. */
class DrawnBlock {
  private widget: GuardedWidget;
  private content: HTMLElement;
  private markup: string | null;
  private height = 0;
  private loading: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly view: EditorView,
    readonly box: HTMLElement,
    public host: BlockWidgetHost,
  ) {
    this.widget = host.makeWidget(view);
    this.content = this.widget.toDOM(view);
    this.markup = markupToUpgrade(this.content);
    box.append(this.content);
  }

  /** Reserves the height that the drawing had until it fills that again. */
  reserveHeight(height: number): void {
    const { style } = this.box;
    style.setProperty('--height', `${height}px`);
    this.loading = setTimeout(() => style.removeProperty('--height'), loadingMs);
  }

  /** Draws what is known now. What looks as before stays, with its pictures and its place in a recording. */
  refresh(): void {
    const widget = this.host.makeWidget(this.view);
    if (widget.eq(this.widget)) return;
    const content = widget.toDOM(this.view);
    const markup = markupToUpgrade(content);
    const isUpgraded = markup !== null && this.content.querySelector('[data-orvu-ready]') !== null;
    const stays = isUpgraded ? markup === this.markup : content.isEqualNode(this.content);
    const [old, leaving] = stays ? [widget, content] : [this.widget, this.content];
    if (!stays) {
      this.box.replaceChildren(content);
      this.content = content;
      this.markup = markup;
    }
    old.destroy(leaving);
    this.widget = widget;
  }

  /** Shows another source in the same element, where the widget can. */
  take(host: BlockWidgetHost): boolean {
    const widget = host.makeWidget(this.view);
    if (!widget.updateDOM(this.content, this.view, this.widget)) return false;
    this.widget = widget;
    this.host = host;
    return true;
  }

  /** Takes notice of its height, and answers by how much it has changed since it was drawn. */
  measure(): number {
    // Behind the marks of a quote or a list item, it takes what its line does.
    const { height } = (this.box.closest('.cm-line') ?? this.box).getBoundingClientRect();
    const before = this.height || height;
    this.height = height;
    if (height > 0) heights.set(this.host.spec.source, height);
    return height - before;
  }

  /** Whether somebody listens to it. */
  get isPlaying(): boolean {
    return [...this.box.querySelectorAll<HTMLMediaElement>('audio, video')].some(({ paused }) => !paused);
  }

  keepsEvent(event: Event): boolean {
    return this.widget.ignoreEvent(event);
  }

  destroy(): void {
    clearTimeout(this.loading);
    this.widget.destroy(this.content);
  }
}

const blocks = new WeakMap<Element, DrawnBlock>();
const blocksOf = new WeakMap<EditorView, Set<DrawnBlock>>();

const mostKept = 30;

/**
 * Constructs that were scrolled out of sight stay drawn for whoever scrolls back: on a phone, a saved view takes several
 * frames. That ends when what they show may have changed, and when somebody writes: each save would have them work. What
 * plays is heard all the while.
 */
class KeptBlocks {
  private readonly kept = new Set<DrawnBlock>();
  /** Media play only in the document. */
  private readonly playing = document.createElement('div');
  private isOver = false;
  /** At once, or views that nobody sees would be worked out anew first. */
  private readonly stopFollowing = effect(() => {
    wholeVault();
    untracked(() => this.refresh());
  });

  constructor(private readonly view: EditorView) {
    this.playing.hidden = true;
    view.dom.append(this.playing);
  }

  update({ focusChanged, docChanged, selectionSet }: ViewUpdate): void {
    if (focusChanged) this.refresh();
    if (!docChanged && !selectionSet) return;
    for (const block of this.kept) if (block.isPlaying && !this.isInText(block)) this.end(block);
  }

  destroy(): void {
    this.isOver = true;
    this.stopFollowing();
    this.playing.remove();
    for (const block of this.kept) this.end(block);
  }

  keep(block: DrawnBlock): void {
    // An editor in it saves its note when it ends, and a cell what is being typed.
    const isPlaying = block.isPlaying && this.isInText(block);
    const saves = this.isWriting || block.box.querySelector('.cm-editor');
    if (this.isOver || (saves && !isPlaying)) {
      block.destroy();
      return;
    }
    this.kept.add(block);
    // The editor has still to take it out of the text.
    if (isPlaying) queueMicrotask(() => this.kept.has(block) && this.playing.append(block.box));
    const [oldest] = this.kept;
    if (oldest && this.kept.size > mostKept) this.end(oldest);
  }

  take(host: BlockWidgetHost): DrawnBlock | null {
    for (const block of this.kept) if (host.eq(block.host) && this.kept.delete(block)) return block;
    return null;
  }

  has(spec: WidgetSpec): boolean {
    const wanted = new BlockWidgetHost(spec);
    return [...this.kept].some(({ host }) => host.eq(wanted));
  }

  /** Ends what may be old. */
  refresh(): void {
    for (const block of this.kept) {
      if (block.isPlaying) block.refresh();
      else this.end(block);
    }
  }

  /** A button that was pressed last has the focus, too. */
  private get isWriting(): boolean {
    const { activeElement } = document;
    if (!(activeElement instanceof HTMLElement) || !this.view.dom.contains(activeElement)) return false;
    return activeElement.isContentEditable || activeElement.matches('input, textarea, select');
  }

  /** Whether it was only scrolled away: neither deleted, nor shown as its source. */
  private isInText({ host }: DrawnBlock): boolean {
    return this.view.state.facet(EditorView.decorations).some((decorations) => {
      if (typeof decorations === 'function') return false;
      for (const place = decorations.iter(); place.value; place.next()) {
        const { widget } = place.value.spec;
        if (widget instanceof BlockWidgetHost && widget.eq(host)) return true;
      }
      return false;
    });
  }

  private end(block: DrawnBlock): void {
    this.kept.delete(block);
    block.box.remove();
    block.destroy();
  }
}

/** Has an editor keep the constructs that were scrolled out of sight. */
export const keptBlocks = ViewPlugin.fromClass(KeptBlocks);

/** Has the drawn constructs of an editor show what is known now. */
export function refreshBlockWidgets(view: EditorView): void {
  view.plugin(keptBlocks)?.refresh();
  for (const block of blocksOf.get(view) ?? []) block.refresh();
}

/** CodeMirror measures what it has drawn. It has to be told of what grows later, such as a picture that has loaded. */
const sizes = new ResizeObserver((entries) => {
  const changes = new Map<EditorView, HeightChange[]>();
  for (const { target: element } of entries) {
    const block = blocks.get(element);
    const pixels = block?.measure();
    if (block && pixels) changes.set(block.view, [...(changes.get(block.view) ?? []), { element, pixels }]);
  }
  for (const [view, found] of changes) anchorOnWidgetResize(view, found);
});

/**
 * The box around a construct that is drawn in place of its source. The construct is read and its file looked up when it
 * comes into sight. The box may have no margins, which CodeMirror doesn't measure.
 */
export class BlockWidgetHost extends WidgetType {
  constructor(readonly spec: WidgetSpec) {
    super();
  }

  override eq({ spec }: BlockWidgetHost): boolean {
    const { name, source, block } = this.spec;
    return spec === this.spec || (spec.name === name && spec.source === source && spec.block === block);
  }

  /** Pixels that it took when it was last drawn. */
  get height(): number | null {
    return heights.get(this.spec.source) ?? null;
  }

  private get lines(): number {
    return this.spec.source.split('\n').length;
  }

  override get estimatedHeight(): number {
    const { name } = this.spec;
    return this.height ?? guesses[name]?.(this.lines) ?? -1;
  }

  makeWidget({ state }: EditorView): GuardedWidget {
    return new GuardedWidget(() => this.spec.make(state.facet(EditorView.editable)));
  }

  toDOM(view: EditorView): HTMLElement {
    const block = view.plugin(keptBlocks)?.take(this) ?? new DrawnBlock(view, this.makeBox(), this);
    const { box } = block;
    if (this.height) block.reserveHeight(this.height);
    blocks.set(box, block);
    const known = blocksOf.get(view) ?? new Set();
    blocksOf.set(view, known.add(block));
    sizes.observe(box, { box: 'border-box' });
    return box;
  }

  private makeBox(): HTMLElement {
    const box = newElement('div', { className: this.spec.block ? widgetClass.block : 'orvu-w-in-text' });
    const { lines } = this;
    if (lines <= mostKeptLines) box.style.setProperty('--lines', `${lines}`);
    return box;
  }

  /** Only views of features take a changed source over. The editor offers every element that it has just let go. */
  override updateDOM(box: HTMLElement, _view: EditorView, from: this): boolean {
    const isView = [this, from].every(({ spec }) => spec.name === 'FencedCode' && !spec.staysDrawn);
    return isView && (blocks.get(box)?.take(this) ?? false);
  }

  override ignoreEvent(event: Event): boolean {
    let keeps = false;
    // An editor inside an embed has boxes of its own.
    for (let node = event.target; node instanceof Node; node = node.parentNode) {
      const block = node instanceof Element && blocks.get(node);
      if (block && this.eq(block.host)) keeps = block.keepsEvent(event);
    }
    return keeps;
  }

  override destroy(box: HTMLElement): void {
    const block = blocks.get(box);
    if (!block) return;
    sizes.unobserve(box);
    blocks.delete(box);
    blocksOf.get(block.view)?.delete(block);
    const kept = block.view.plugin(keptBlocks);
    if (kept) kept.keep(block);
    else block.destroy();
  }
}
