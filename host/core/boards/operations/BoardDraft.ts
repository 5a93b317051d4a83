import type { BoardOpsResult, CanvasEdgeRecord, CanvasNodeRecord } from '../../../../src/bridge/records/boards';
import { isPlainObject } from '../../../../src/shared/recordRules';
import { failure } from '../../failures';
import { type DrawableBoard, drawableOf, parseBoard } from '../readBoard';

type BoardRecord = CanvasNodeRecord | CanvasEdgeRecord;

/** A board while operations work on it. What they can't use or don't touch goes back as it came. */
export class BoardDraft {
  readonly #file: Record<string, unknown>;
  readonly #original: DrawableBoard;
  readonly #cards: Map<string, CanvasNodeRecord>;
  readonly #edges: Map<string, CanvasEdgeRecord>;
  readonly #taken = new Set<unknown>();

  /** Lines of diagrams that were not understood. */
  skipped = 0;

  constructor(json: string) {
    this.#file = parseBoard(json);
    this.#original = drawableOf(this.#file);
    this.#cards = byId(this.#original.cards);
    this.#edges = byId(this.#original.edges);
    for (const item of [this.#list('nodes'), this.#list('edges'), this.#original.strokes].flat()) {
      if (isPlainObject(item)) this.#taken.add(item.id);
    }
  }

  get cards(): CanvasNodeRecord[] {
    return [...this.#cards.values()];
  }

  get edges(): CanvasEdgeRecord[] {
    return [...this.#edges.values()];
  }

  /** Fails when there is none. */
  card(id: string): CanvasNodeRecord {
    const card = this.#cards.get(id);
    if (!card) throw failure(`the board has no card ${id}`);
    return card;
  }

  /** Sixteen hex digits that nothing on the board has. */
  freshId(): string {
    const id = Array.from({ length: 16 }, () => Math.floor(Math.random() * 16).toString(16)).join('');
    return this.#taken.has(id) ? this.freshId() : id;
  }

  addCard(card: CanvasNodeRecord): void {
    this.#claim(card.id);
    const { x, y, width, height } = card;
    this.#cards.set(card.id, { ...card, x: whole(x), y: whole(y), width: whole(width), height: whole(height) });
  }

  addEdge(fields: Omit<CanvasEdgeRecord, 'id'>): void {
    const id = this.freshId();
    this.#claim(id);
    this.#edges.set(id, { id, ...fields });
  }

  moveCard(id: string, dx: number, dy: number): void {
    const card = this.card(id);
    if (whole(dx) !== 0 || whole(dy) !== 0)
      this.#cards.set(id, { ...card, x: whole(card.x + dx), y: whole(card.y + dy) });
  }

  replaceEdge(edge: CanvasEdgeRecord): void {
    this.#edges.set(edge.id, edge);
  }

  /** With the edges that end at it. */
  removeCard(id: string): void {
    this.#cards.delete(id);
    for (const edge of this.edges) if (edge.fromNode === id || edge.toNode === id) this.#edges.delete(edge.id);
  }

  /** New groups come first, so that they lie behind all cards. */
  result(): BoardOpsResult {
    const nodes = compare(this.#list('nodes'), byId(this.#original.cards), this.#cards);
    const edges = compare(this.#list('edges'), byId(this.#original.edges), this.#edges);
    const isGroup = ({ type }: CanvasNodeRecord) => type === 'group';
    const doc = {
      ...this.#file,
      nodes: [...nodes.created.filter(isGroup), ...nodes.kept, ...nodes.created.filter((card) => !isGroup(card))],
      edges: [...edges.kept, ...edges.created],
    };
    const ids = (kind: 'created' | 'changed' | 'deleted') => [...nodes[kind], ...edges[kind]].map(({ id }) => id);
    const lists = { created: ids('created'), changed: ids('changed'), deleted: ids('deleted') };
    return { doc: JSON.stringify(doc), ...lists, skipped: this.skipped };
  }

  #list(key: 'nodes' | 'edges'): unknown[] {
    const list = this.#file[key];
    return Array.isArray(list) ? list : [];
  }

  #claim(id: string): void {
    if (this.#taken.has(id)) throw failure(`the id ${id} is taken`);
    this.#taken.add(id);
  }
}

function whole(value: number): number {
  if (!Number.isFinite(value)) throw failure('a place or a size is no number');
  return Math.round(value);
}

/** Of several records with one id the first counts. */
function byId<Item extends BoardRecord>(items: readonly Item[]): Map<string, Item> {
  const index = new Map<string, Item>();
  for (const item of items) if (!index.has(item.id)) index.set(item.id, item);
  return index;
}

/** `kept` is a list of the file with each record as it is now. */
function compare<Item extends BoardRecord>(
  list: readonly unknown[],
  before: ReadonlyMap<string, Item>,
  after: ReadonlyMap<string, Item>,
) {
  const old = [...before.values()];
  const now = new Map<unknown, Item | undefined>(old.map((item) => [item, after.get(item.id)]));
  const differs = (item: Item) => now.get(item) !== item && JSON.stringify(now.get(item)) !== JSON.stringify(item);
  return {
    kept: list.flatMap((item) => (now.has(item) ? (now.get(item) ?? []) : [item])),
    created: [...after.values()].filter(({ id }) => !before.has(id)),
    changed: old.filter((item) => after.has(item.id) && differs(item)),
    deleted: old.filter(({ id }) => !after.has(id)),
  };
}
