import { type Extension, type Range, StateEffect } from '@codemirror/state';
import {
  Decoration,
  type DecorationSet,
  type EditorView,
  type PluginValue,
  ViewPlugin,
  type ViewUpdate,
} from '@codemirror/view';
import type { Awareness } from 'y-protocols/awareness';
import * as Y from 'yjs';
import { isFiniteNumber, isPlainObject, isText } from '../../shared/recordRules';
import { PeerCaretWidget } from './PeerCaretWidget';

/** The clients of one awareness event. */
export type AwarenessChange = Readonly<Record<'added' | 'updated' | 'removed', readonly number[]>>;

const freshMs = 1500;
const frameMs = 16;
const defaultHue = 216;

const peerCursorRefresh = StateEffect.define<null>();

/** The selection that a peer has published, as two relative positions in their JSON form, unchecked. */
function awarenessCursor(state: unknown): { readonly anchor: unknown; readonly head: unknown } | null {
  const cursor = isPlainObject(state) ? state.cursor : null;
  if (!isPlainObject(cursor) || cursor.anchor === undefined || cursor.head === undefined) return null;
  return { anchor: cursor.anchor, head: cursor.head };
}

/** Publishes the own selection and draws those of the others. */
class PeerCursorsPlugin implements PluginValue {
  decorations: DecorationSet;
  /** By client: its cursor as JSON text, and when that last changed. */
  readonly #lastCursor = new Map<number, { readonly cursor: string; readonly at: number }>();
  #published = '';
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly view: EditorView,
    private readonly awareness: Awareness,
    private readonly text: Y.Text,
  ) {
    awareness.on('change', this.#onChange);
    this.decorations = this.#build();
    this.#publish();
  }

  update({ selectionSet, focusChanged, docChanged, transactions }: ViewUpdate): void {
    if (selectionSet || focusChanged || docChanged) this.#publish();
    const isRefresh = transactions.some(({ effects }) => effects.some((effect) => effect.is(peerCursorRefresh)));
    if (docChanged || isRefresh) this.decorations = this.#build();
  }

  destroy(): void {
    clearTimeout(this.#timer);
    this.awareness.off('change', this.#onChange);
    if (this.#published !== '') this.awareness.setLocalStateField('cursor', null);
  }

  readonly #refresh = () => this.view.dispatch({ effects: peerCursorRefresh.of(null) });

  readonly #onChange = ({ added, updated, removed }: AwarenessChange, origin: unknown) => {
    if (origin === 'local') return;
    for (const client of [...added, ...updated]) {
      const cursor = JSON.stringify(awarenessCursor(this.awareness.getStates().get(client)));
      if (cursor !== this.#lastCursor.get(client)?.cursor) this.#lastCursor.set(client, { cursor, at: Date.now() });
    }
    for (const client of removed) this.#lastCursor.delete(client);
    this.#refresh();
  };

  #publish(): void {
    // CodeMirror's `hasFocus` is false, too, while the page as a whole lacks the focus.
    if (this.awareness.getLocalState() === null || !this.view.hasFocus) return;
    const relative = (index: number) => Y.createRelativePositionFromTypeIndex(this.text, index);
    const { anchor, head } = this.view.state.selection.main;
    const cursor = { anchor: relative(anchor), head: relative(head) };
    const json = JSON.stringify(cursor);
    if (json === this.#published) return;
    this.#published = json;
    this.awareness.setLocalStateField('cursor', cursor);
  }

  #build(): DecorationSet {
    clearTimeout(this.#timer);
    const ranges: Range<Decoration>[] = [];
    let nextFadeMs = Number.POSITIVE_INFINITY;
    for (const [client, state] of this.awareness.getStates()) {
      const cursor = client === this.awareness.clientID ? null : awarenessCursor(state);
      const [anchor, head] = cursor ? [this.#resolve(cursor.anchor), this.#resolve(cursor.head)] : [null, null];
      if (anchor === null || head === null) continue;
      const freshForMs = (this.#lastCursor.get(client)?.at ?? 0) + freshMs - Date.now();
      if (freshForMs > 0) nextFadeMs = Math.min(nextFadeMs, freshForMs);
      const hue = isFiniteNumber(state.colorHue) ? state.colorHue : defaultHue;
      const caret = new PeerCaretWidget(hue, isText(state.name) ? state.name : '', freshForMs > 0);
      ranges.push(...selectionRanges(anchor, head, caret));
    }
    if (Number.isFinite(nextFadeMs)) this.#timer = setTimeout(this.#refresh, nextFadeMs + frameMs);
    return Decoration.set(ranges, true);
  }

  /** Null for a position in another text, and for anything that is no position. */
  #resolve(json: unknown): number | null {
    try {
      const found = Y.createAbsolutePositionFromRelativePosition(
        Y.createRelativePositionFromJSON(json),
        this.awareness.doc,
      );
      if (found?.type !== this.text || !Number.isInteger(found.index)) return null;
      return Math.min(found.index, this.view.state.doc.length);
    } catch {
      return null;
    }
  }
}

function selectionRanges(anchor: number, head: number, widget: PeerCaretWidget): Range<Decoration>[] {
  const caret = Decoration.widget({ widget, side: head > anchor ? -1 : 1 }).range(head);
  if (anchor === head) return [caret];
  const mark = Decoration.mark({ class: 'orvu-peer-sel', attributes: { style: `--orvu-presence-h: ${widget.hue}` } });
  return [mark.range(Math.min(anchor, head), Math.max(anchor, head)), caret];
}

/** Shows the carets of others. Must stand behind the binding of the text, so that it reads positions in the newest text. */
export function peerCursorsExtension(awareness: Awareness, text: Y.Text): Extension {
  return ViewPlugin.define((view) => new PeerCursorsPlugin(view, awareness, text), {
    decorations: (plugin) => plugin.decorations,
  });
}
