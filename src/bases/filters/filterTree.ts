import type { FilterLeaf, FilterNode } from '../../bridge/records/bases';
import { sameItems } from '../../shared/sameItems';

/** The two kinds of `FilterNode`. */
export type FilterLeafNode = Extract<FilterNode, { node: 'leaf' }>;
export type FilterGroup = Exclude<FilterNode, FilterLeafNode>;

/** A tree as the editor shows it: no filter and a lone condition stand in an "and" group. */
export function asGroup(node: FilterNode | null): FilterGroup {
  if (node === null) return { node: 'and', children: [] };
  return node.node === 'leaf' ? { node: 'and', children: [node] } : node;
}

/** A tree with the node at a path of child indices changed, or removed by null. The root stays a group. */
export function editFilterAt(
  group: FilterGroup,
  path: readonly number[],
  change: (node: FilterNode) => FilterNode | null,
): FilterGroup {
  const [index, ...rest] = path;
  if (index === undefined) {
    const root = change(group);
    return root === null || root.node === 'leaf' ? group : root;
  }
  const child = group.children[index];
  if (!child) return group;
  const withChild = (next: FilterNode | null): FilterGroup => ({
    node: group.node,
    children: group.children.flatMap((other, at) => (at === index ? (next ?? []) : other)),
  });
  if (rest.length === 0) return withChild(change(child));
  return child.node === 'leaf' ? group : withChild(editFilterAt(child, rest, change));
}

/** Whether two trees have the same shape, texts and conditions. */
export function sameFilterTree(a: FilterNode, b: FilterNode): boolean {
  if (a.node === 'leaf' || b.node === 'leaf') {
    return a.node === 'leaf' && b.node === 'leaf' && a.source === b.source && sameCondition(a.leaf, b.leaf);
  }
  if (a.node !== b.node || a.children.length !== b.children.length) return false;
  return a.children.every((child, index) => {
    const other = b.children[index];
    return other !== undefined && sameFilterTree(child, other);
  });
}

function sameCondition(a: FilterLeaf | null, b: FilterLeaf | null): boolean {
  if (!a || !b) return a === b;
  return a.property === b.property && a.op === b.op && sameItems(a.values, b.values);
}

/** The conditions of a tree, however deep. */
export function countFilterLeaves(node: FilterNode | null): number {
  if (node === null) return 0;
  return node.node === 'leaf' ? 1 : node.children.reduce((count, child) => count + countFilterLeaves(child), 0);
}

/** The structured conditions that every shown row meets: those reached through "and" groups only. */
export function andLeaves(node: FilterNode | null): FilterLeaf[] {
  if (node?.node === 'leaf') return node.leaf ? [node.leaf] : [];
  return node?.node === 'and' ? node.children.flatMap(andLeaves) : [];
}

/** A group without the groups in it that hold no condition. */
export function pruneEmptyGroups(group: FilterGroup): FilterGroup {
  const children = group.children
    .map((child) => (child.node === 'leaf' ? child : pruneEmptyGroups(child)))
    .filter((child) => child.node === 'leaf' || child.children.length > 0);
  return { node: group.node, children };
}

/** A tree whose leaves with a source are only that source, so the host writes them back as they were. */
function reduceHandWritten(node: FilterNode): FilterNode {
  if (node.node !== 'leaf') return { node: node.node, children: node.children.map(reduceHandWritten) };
  return node.source === '' ? node : { node: 'leaf', source: node.source, leaf: null };
}

/** The tree to send for an edited one. An edit that changes nothing keeps the stored tree's shape. */
export function normaliseFilterTree(stored: FilterNode | null, edited: FilterGroup): FilterNode | null {
  const pruned = pruneEmptyGroups(edited);
  if (sameFilterTree(pruned, pruneEmptyGroups(asGroup(stored)))) return stored && reduceHandWritten(stored);
  return pruned.children.length === 0 ? null : reduceHandWritten(pruned);
}
