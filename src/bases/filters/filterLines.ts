import type { FilterGroup, FilterLeafNode } from './filterTree';
import { leafExpression } from './leafExpression';

/** A leaf's expression: as the file holds it, or written from its condition. */
function leafText({ source, leaf }: FilterLeafNode): string {
  return source || (leaf ? leafExpression(leaf) : '');
}

/** The group's own leaves, one on each line. */
export function leafLines(group: FilterGroup): string {
  return leavesOf(group).map(leafText).join('\n');
}

/** The group with the leaves of edited lines, before its nested groups. An untouched line keeps its condition. */
export function applyLeafLines(group: FilterGroup, text: string): FilterGroup {
  if (text === leafLines(group)) return group;
  const known = leavesOf(group);
  const leaves = text
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => line !== '')
    .map(
      (source): FilterLeafNode =>
        known.find((leaf) => leafText(leaf) === source) ?? { node: 'leaf', source, leaf: null },
    );
  return { node: group.node, children: [...leaves, ...group.children.filter(({ node }) => node !== 'leaf')] };
}

function leavesOf(group: FilterGroup): FilterLeafNode[] {
  return group.children.filter((child) => child.node === 'leaf');
}
