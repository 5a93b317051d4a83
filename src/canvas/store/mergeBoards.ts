import type { CanvasFile, CanvasNodeRecord } from '../../bridge/records/boards';
import { sameJson } from '../../shared/mergeChanges';
import { isOneOf, isPlainObject, isText, text } from '../../shared/recordRules';
import { diffLines } from '../../shared/text/lineDiff';
import { withChanges } from '../../shared/text/textChanges';
import { setInkStrokes } from '../document/editCanvas';
import { inkStrokesOf } from '../document/readCanvas';

export interface MergedBoard {
  readonly doc: CanvasFile;
  /** Ids of cards and edges whose text both sides changed so that it can't be joined. The winner's stands in `doc`. */
  readonly conflicts: ReadonlySet<string>;
}

type Records = ReadonlyMap<string, unknown>;

const recordLists: ReadonlySet<string> = new Set(['nodes', 'edges', 'ink', 'interdimensionalEdges']);
/** What people write. Of any other value that both sides changed, mine stays. */
const writtenKeys = ['text', 'label', 'url'] as const;

/**
 * Puts the changes of both sides since `base` together, record by record and key by key. A deleted record stays deleted,
 * unless the other side has written something into it. Records that are equal stay those of `mine`.
 */
export function mergeBoards(
  base: CanvasFile,
  mine: CanvasFile,
  theirs: CanvasFile,
  winner: 'mine' | 'theirs',
): MergedBoard {
  const conflicts = new Set<string>();

  function mergeWriting(id: string, base: unknown, mine: unknown, theirs: unknown): unknown {
    const merged = mergeText(text(base, ''), text(mine, ''), text(theirs, ''));
    if (merged !== null) return merged;
    conflicts.add(id);
    return winner === 'mine' ? mine : theirs;
  }

  function mergeValue(id: string, key: string, base: unknown, mine: unknown, theirs: unknown): unknown {
    if (sameJson(mine, theirs) || sameJson(theirs, base)) return mine;
    if (recordLists.has(key)) return mergeRecords(recordsOf(base), recordsOf(mine), recordsOf(theirs));
    if (sameJson(mine, base)) return theirs;
    if (isOneOf(writtenKeys, key) && (isText(mine) || isText(theirs))) return mergeWriting(id, base, mine, theirs);
    return isPlainObject(mine) && isPlainObject(theirs) ? mergeKeys(id, base, mine, theirs) : mine;
  }

  function mergeKeys(id: string, base: unknown, mine: object, theirs: object): object {
    const [old, own, other] = [base, mine, theirs].map((record) => (isPlainObject(record) ? record : {}));
    const entries = Object.keys({ ...theirs, ...mine }).map((key) => {
      return [key, mergeValue(id, key, old?.[key], own?.[key], other?.[key])] as const;
    });
    return Object.fromEntries(entries.filter(([, value]) => value !== undefined));
  }

  function mergeRecord(id: string, base: unknown, mine: unknown, theirs: unknown): unknown {
    if (mine === undefined || theirs === undefined) {
      const left = mine ?? theirs;
      return base === undefined || hasNewWriting(base, left) ? left : undefined;
    }
    if (sameJson(mine, theirs) || sameJson(theirs, base)) return mine;
    if (sameJson(mine, base)) return theirs;
    if (!isPlainObject(mine) || !isPlainObject(theirs)) return mine;
    // What both have changed has no single author.
    const { orvu: _, ...record } = mergeKeys(id, base, mine, theirs) as Record<string, unknown>;
    return record;
  }

  function mergeRecords(base: Records, mine: Records, theirs: Records): unknown[] {
    return mergedOrder(base, mine, theirs)
      .map((id) => mergeRecord(id, base.get(id), mine.get(id), theirs.get(id)))
      .filter((record) => record !== undefined);
  }

  const merged = mergeKeys('', withInk(base), withInk(mine), withInk(theirs)) as CanvasFile;
  const doc = withoutLooseEdges(merged, mine, theirs);
  const isInkless = inkStrokesOf(doc).length === 0 && (mine.orvu === undefined || theirs.orvu === undefined);
  return { doc: isInkless ? setInkStrokes(doc, []) : doc, conflicts };
}

/** Joins a text that both sides changed. Null where their changes touch: the words of two people would run into each other. */
function mergeText(base: string, mine: string, theirs: string): string | null {
  const own = diffLines(base, mine);
  const others = diffLines(base, theirs).filter((change) => !own.some((same) => sameJson(same, change)));
  const isTorn = others.some(({ from, to }) => own.some((change) => change.from <= to && from <= change.to));
  return isTorn
    ? null
    : withChanges(
        base,
        [...own, ...others].sort((a, b) => a.from - b.from),
      );
}

function hasNewWriting(before: unknown, after: unknown): boolean {
  if (!isPlainObject(before) || !isPlainObject(after)) return false;
  return writtenKeys.some((key) => text(after[key], '') !== '' && after[key] !== before[key]);
}

/** So that strokes which are the first on one side, or the last, are merged like all others. */
function withInk(doc: CanvasFile): CanvasFile {
  return doc.orvu === undefined ? { ...doc, orvu: { version: 1, ink: [] } } : doc;
}

/** By id. What has none of its own is known by its content, and by how often that occurred. */
function recordsOf(list: unknown): Records {
  const records = new Map<string, unknown>();
  for (const record of Array.isArray(list) ? list : []) {
    let key = isText(record?.id) ? record.id : '';
    if (key === '' || records.has(key)) key = `\0${JSON.stringify(record)}`;
    while (records.has(key)) key += '\0';
    records.set(key, record);
  }
  return records;
}

/** The ids of all three sides. What only one side has stands before the same record as there, on top of the other's. */
function mergedOrder(base: Records, mine: Records, theirs: Records): string[] {
  const sharedOrder = (records: Records) =>
    [...records.keys()].filter((id) => mine.has(id) && theirs.has(id)).join('\0');
  const [order, others] = sharedOrder(mine) === sharedOrder(base) ? [theirs, mine] : [mine, theirs];
  const waiting = new Map<string, string[]>();
  let more: string[] = [];
  for (const id of others.keys()) {
    if (order.has(id)) {
      waiting.set(id, more);
      more = [];
    } else more.push(id);
  }
  return [...[...order.keys()].flatMap((id) => [...(waiting.get(id) ?? []), id]), ...more];
}

/** An edge goes with its card when one side connected what the other deleted. One that was loose before stays. */
function withoutLooseEdges(merged: CanvasFile, mine: CanvasFile, theirs: CanvasFile): CanvasFile {
  const looseEdges = ({ nodes, edges }: CanvasFile) => {
    const cards = new Set(nodes.map((node: CanvasNodeRecord | null) => node?.id));
    return edges.filter((edge) => edge && !(cards.has(edge.fromNode) && cards.has(edge.toNode)));
  };
  const loose = looseEdges(merged);
  if (loose.length === 0) return merged;
  const before = new Set([mine, theirs].flatMap(looseEdges).map(({ id }) => id));
  const gone = new Set(loose.filter(({ id }) => !before.has(id)));
  return { ...merged, edges: merged.edges.filter((edge) => !gone.has(edge)) };
}
