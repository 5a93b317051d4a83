/**
 * Changes of a board. None touches the document it is given: the new one shares every record that stays, and where there
 * is nothing to change the answer is the very same document.
 */
import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord, InkStroke } from '../../bridge/records/boards';
import { isPlainObject } from '../../shared/recordRules';
import {
  type CanvasItem,
  canvasEdgeIndex,
  canvasNodeIndex,
  canvasStrokeIndex,
  inkStrokesOf,
  legacyKeyAliases,
  type StyleKey,
  styleDefaults,
} from './readCanvas';

/** New values for keys of a record. A key that is named with `undefined` is removed. */
export type CanvasPatch<Item> = { readonly [Key in keyof Item]?: Item[Key] | undefined };

/** Changes to records of a board, by their ids. */
export type CanvasPatches<Item> = ReadonlyMap<string, CanvasPatch<Item>> | Readonly<Record<string, CanvasPatch<Item>>>;

const aliases: ReadonlyMap<string, string> = new Map(Object.entries(legacyKeyAliases));

/** Keys keep their places, and new ones follow. Provenance goes, and so do the old names of patched keys. */
export function mergeCanvasPatch<Item extends object>(record: Item, patch: CanvasPatch<Item>): Item {
  const merged = new Map<string, unknown>(Object.entries(record));
  for (const [key, value] of Object.entries(patch)) {
    if (value === undefined) merged.delete(key);
    else merged.set(key, value);
    const alias = aliases.get(key);
    if (alias) merged.delete(alias);
  }
  merged.delete('orvu');
  return Object.fromEntries(merged) as Item;
}

function withWholeGeometry<Item extends object>(record: Item): Item {
  const rounded = ['x', 'y', 'width', 'height'].flatMap((key) => {
    const value: unknown = Reflect.get(record, key);
    // Adding 0 turns -0 into 0.
    return typeof value === 'number' ? [[key, Math.round(value) + 0] as const] : [];
  });
  return { ...record, ...Object.fromEntries(rounded) };
}

/** Goes by the index, so that a record whose id is doubled, and which is never shown, is never changed unseen. */
function patchItems<Item extends CanvasItem>(
  items: readonly Item[],
  index: ReadonlyMap<string, Item>,
  patches: CanvasPatches<Item>,
  prepare = (patch: CanvasPatch<Item>) => patch,
): readonly Item[] {
  const patched = new Map<Item, Item>();
  for (const [id, patch] of patches instanceof Map ? patches : Object.entries(patches)) {
    const item = index.get(id);
    if (item) patched.set(item, mergeCanvasPatch(item, prepare(patch)));
  }
  return patched.size === 0 ? items : items.map((item) => patched.get(item) ?? item);
}

/** Changes cards of a board. Their places and sizes are rounded. */
export function patchNodes(doc: CanvasFile, patches: CanvasPatches<CanvasNodeRecord>): CanvasFile {
  const nodes = patchItems(doc.nodes, canvasNodeIndex(doc), patches, withWholeGeometry);
  return nodes === doc.nodes ? doc : { ...doc, nodes };
}

export function patchEdges(doc: CanvasFile, patches: CanvasPatches<CanvasEdgeRecord>): CanvasFile {
  const edges = patchItems(doc.edges, canvasEdgeIndex(doc), patches);
  return edges === doc.edges ? doc : { ...doc, edges };
}

/** Changes strokes of a board. Their places are rounded. */
export function patchStrokes(doc: CanvasFile, patches: CanvasPatches<InkStroke>): CanvasFile {
  const strokes = patchItems(inkStrokesOf(doc), canvasStrokeIndex(doc), patches, withWholeGeometry);
  return strokes === inkStrokesOf(doc) ? doc : setInkStrokes(doc, strokes);
}

/** The patch that sets styles of a card or an edge. Defaults are not stored, nor is an empty map. */
export function styleAttributesPatch(
  record: Pick<CanvasNodeRecord, 'styleAttributes'>,
  styles: { readonly [Key in StyleKey]?: string | undefined },
): { readonly styleAttributes: CanvasNodeRecord['styleAttributes'] } {
  const merged = new Map(isPlainObject(record.styleAttributes) ? Object.entries(record.styleAttributes) : []);
  for (const [key, value] of Object.entries(styles)) {
    if (!value || value === Reflect.get(styleDefaults, key)) merged.delete(key);
    else merged.set(key, value);
  }
  return { styleAttributes: merged.size > 0 ? Object.fromEntries(merged) : undefined };
}

/** Adds cards and edges on top of the others, without provenance. */
export function addCanvasItems(
  doc: CanvasFile,
  nodes: readonly CanvasNodeRecord[],
  edges: readonly CanvasEdgeRecord[] = [],
): CanvasFile {
  const newNodes = nodes.map((node) => mergeCanvasPatch(withWholeGeometry(node), {}));
  const newEdges = edges.map((edge) => mergeCanvasPatch(edge, {}));
  return {
    ...doc,
    nodes: nodes.length > 0 ? [...doc.nodes, ...newNodes] : doc.nodes,
    edges: edges.length > 0 ? [...doc.edges, ...newEdges] : doc.edges,
  };
}

export function appendStrokes(doc: CanvasFile, strokes: readonly InkStroke[]): CanvasFile {
  return strokes.length === 0 ? doc : setInkStrokes(doc, [...inkStrokesOf(doc), ...strokes]);
}

/** A new `orvu` block follows the edges; one that has nothing left to hold goes. */
export function setInkStrokes(doc: CanvasFile, ink: readonly InkStroke[]): CanvasFile {
  const { orvu, ...bare } = doc;
  const block = isPlainObject(orvu) ? orvu : { version: 1 as const };
  if (ink.length === 0) {
    const { ink: _, ...rest } = block;
    return Object.keys(rest).some((key) => key !== 'version') ? { ...doc, orvu: rest } : bare;
  }
  const entries = Object.entries(doc);
  const upToEdges = orvu === undefined ? entries.slice(0, Object.keys(doc).indexOf('edges') + 1) : entries;
  // A key stands where it is first named.
  return Object.assign({ ...Object.fromEntries(upToEdges), orvu, ...bare }, { orvu: { ...block, ink } });
}

/** New metadata become the first key of the file. */
export function patchCanvasMetadata(doc: CanvasFile, patch: Readonly<Record<string, unknown>>): CanvasFile {
  const { metadata, ...rest } = doc;
  if (isPlainObject(metadata)) return { ...doc, metadata: mergeCanvasPatch(metadata, patch) };
  return {
    metadata: mergeCanvasPatch<Record<string, unknown>>({ version: '1.0-1.0', frontmatter: {} }, patch),
    ...rest,
  };
}

/** The named cards keep their order among themselves. */
export function reorderNodes(doc: CanvasFile, ids: Iterable<string>, to: 'front' | 'back'): CanvasFile {
  const named = new Set(ids);
  const moved = doc.nodes.filter((node) => named.has(node?.id));
  if (moved.length === 0) return doc;
  const others = doc.nodes.filter((node) => !named.has(node?.id));
  return { ...doc, nodes: to === 'front' ? [...others, ...moved] : [...moved, ...others] };
}

/** Removes cards, edges and strokes, and with a card the edges that end at it. */
export function deleteCanvasItems(doc: CanvasFile, ids: Iterable<string>): CanvasFile {
  const named = new Set(ids);
  const isRemovedNode = (id: string) => named.has(id) && canvasNodeIndex(doc).has(id);
  const isNamed = (item: CanvasItem, index: ReadonlyMap<string, CanvasItem>) =>
    named.has(item?.id) && index.get(item.id) === item;

  const nodes = without(doc.nodes, (node) => isNamed(node, canvasNodeIndex(doc)));
  const edges = without(
    doc.edges,
    (edge) => isNamed(edge, canvasEdgeIndex(doc)) || isRemovedNode(edge?.fromNode) || isRemovedNode(edge?.toNode),
  );
  const strokes = without(inkStrokesOf(doc), (stroke) => isNamed(stroke, canvasStrokeIndex(doc)));
  const rest = nodes === doc.nodes && edges === doc.edges ? doc : { ...doc, nodes, edges };
  return strokes === inkStrokesOf(doc) ? rest : setInkStrokes(rest, strokes);
}

function without<Item>(items: readonly Item[], isRemoved: (item: Item) => boolean): readonly Item[] {
  const kept = items.filter((item) => !isRemoved(item));
  return kept.length === items.length ? items : kept;
}

/** Sixteen hex digits that are not among the taken ids, which they join: pass `canvasIds`. */
export function newCanvasId(taken: Set<string>): string {
  const bytes = crypto.getRandomValues(new Uint8Array(8));
  const id = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  if (taken.has(id)) return newCanvasId(taken);
  taken.add(id);
  return id;
}
