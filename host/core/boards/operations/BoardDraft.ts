/*
 * Holds a parsed board as two indexes by id, one of cards and one of edges, in which operations
 * put new records in place of old ones. The records as they were read stay beside them, and
 * `result` compares both states to tell what was created, changed and deleted. One set gathers the
 * ids in use, so that a new record can't get one of them. The text of the board is only written in
 * `result`, once the operations are through.
 */
import type {
  BoardOpsResult,
  CanvasEdgeRecord,
  CanvasNodeRecord,
  InkStroke,
} from '../../../../src/bridge/records/boards';
import { isPlainObject } from '../../../../src/shared/recordRules';
import { failure } from '../../failures';
import { pointsOf } from '../boardShapes';
import { type Box, boxAround, holds, middleOf } from '../boxes';
import { type DrawableBoard, drawableOf, parseBoard } from '../readBoard';

type BoardRecord = CanvasNodeRecord | CanvasEdgeRecord;

/** A board while operations work on it. What they can't use or don't touch goes back as it came. */
export class BoardDraft {
  readonly #file: Record<string, unknown>;
  readonly #original: DrawableBoard;
  readonly #cards: Map<string, CanvasNodeRecord>;
  readonly #edges: Map<string, CanvasEdgeRecord>;
  /**
   * Ids are never taken out again, so a record added after a removal can't get the id of the
   * removed one.
   */
  readonly #taken = new Set<unknown>();

  /** Lines of diagrams that were not understood. */
  skipped = 0;
  /** Whether the ink on a card goes where the card goes. */
  takesInkAlong = false;

  constructor(json: string) {
    this.#file = parseBoard(json);
    this.#original = drawableOf(this.#file);
    this.#cards = byId(this.#original.cards);
    this.#edges = byId(this.#original.edges);
    // The raw lists are read too, so an id counts as taken even when its record is not among the
    // drawable ones.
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
    // Only looks the id up; it is claimed when its record is added.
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
    // A move that rounds to nothing keeps the very same record. Otherwise a card at x 10.4 would
    // be rounded to 10 and reported as changed though nobody moved it.
    if (whole(dx) !== 0 || whole(dy) !== 0)
      this.#cards.set(id, { ...card, x: whole(card.x + dx), y: whole(card.y + dy) });
  }

  replaceEdge(edge: CanvasEdgeRecord): void {
    // Claims nothing, as the id is already that of the edge being replaced.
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
    // The file is spread first, so its other keys survive and `nodes` and `edges` keep their
    // position among them.
    const doc = {
      ...this.#file,
      nodes: [...nodes.created.filter(isGroup), ...nodes.kept, ...nodes.created.filter((card) => !isGroup(card))],
      edges: [...edges.kept, ...edges.created],
    };
    const ids = (kind: 'created' | 'changed' | 'deleted') => [...nodes[kind], ...edges[kind]].map(({ id }) => id);
    const ink = this.takesInkAlong ? this.#movedInk() : new Map<unknown, InkStroke>();
    const changed = [...ids('changed'), ...[...ink.values()].map(({ id }) => id)];
    // Strokes are looked up as objects and not by id, so one that didn't move passes through as it
    // came. Spreading null or false below adds nothing, which leaves `orvu` alone when there is no
    // moved ink.
    const inkOf = (orvu: unknown) =>
      isPlainObject(orvu) && Array.isArray(orvu.ink)
        ? { orvu: { ...orvu, ink: orvu.ink.map((stroke) => ink.get(stroke) ?? stroke) } }
        : null;
    const json = JSON.stringify({ ...doc, ...(ink.size > 0 && inkOf(this.#file.orvu)) });
    return { doc: json, created: ids('created'), changed, deleted: ids('deleted'), skipped: this.skipped };
  }

  /** The strokes whose middle lies on a card that has moved; of several cards the smallest counts. */
  #movedInk(): Map<unknown, InkStroke> {
    const moved = new Map<unknown, InkStroke>();
    // Smallest first, so that `find` stops at a card before it gets to the larger group around it.
    const cards = this.#original.cards.toSorted((a, b) => a.width * a.height - b.width * b.height);
    for (const stroke of this.#original.strokes) {
      const middle = middleOfStroke(stroke);
      const card = middle && cards.find((each) => holds(each, middle));
      // The old place decides on which card a stroke lies, the new one how far it goes: a card
      // taken from x 0 to x 100 shifts its ink by 100. Ink stays where it is when its card was
      // removed or ended up at its old place.
      const now = card && this.#cards.get(card.id);
      if (!now || (now.x === card.x && now.y === card.y)) continue;
      moved.set(stroke, { ...stroke, x: whole(stroke.x + now.x - card.x), y: whole(stroke.y + now.y - card.y) });
    }
    return moved;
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

/**
 * Points count from the stroke's own x and y. The middle is that of the box around them, given as
 * a box without size so that `holds` can test it. A stroke without points has none.
 */
function middleOfStroke(stroke: InkStroke): Box | null {
  const points = pointsOf(stroke).map(([x, y]) => ({ x: stroke.x + x, y: stroke.y + y, width: 0, height: 0 }));
  if (points.length === 0) return null;
  const box = boxAround(points);
  return { x: middleOf(box, 'x'), y: middleOf(box, 'y'), width: 0, height: 0 };
}

function whole(value: number): number {
  // JSON would write NaN and Infinity as null, so the operation fails here instead.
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
  // Keyed by the record itself, not by its id. A second record with the same id is therefore
  // missing here and stays in `kept` untouched, while a removed one is present with undefined and
  // drops out.
  const now = new Map<unknown, Item | undefined>(old.map((item) => [item, after.get(item.id)]));
  // A card that was moved away and back is a new object with equal content. Comparing the texts
  // keeps it out of `changed`.
  const differs = (item: Item) => now.get(item) !== item && JSON.stringify(now.get(item)) !== JSON.stringify(item);
  return {
    kept: list.flatMap((item) => (now.has(item) ? (now.get(item) ?? []) : [item])),
    created: [...after.values()].filter(({ id }) => !before.has(id)),
    changed: old.filter((item) => after.has(item.id) && differs(item)),
    deleted: old.filter(({ id }) => !after.has(id)),
  };
}
