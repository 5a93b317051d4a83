import { markdownNodeNames as dialect } from '../../../src/editor/dialect/nodeNames';
import type { SyntaxNode } from '../../../src/editor/dialect/noteParser';

/** One block among others. */
export interface NotePart {
  readonly block: SyntaxNode;
  /** "^name", at its end or in a line of its own below it. */
  readonly name: SyntaxNode | null;
  /** Only for lists. */
  readonly list: ListPart | null;
}

/** A list, or some of its items. */
export interface ListPart {
  readonly items: readonly SyntaxNode[];
  /** The number of the first item. */
  readonly start: number;
  /** No blank lines stand between the items, nor within one. */
  readonly isTight: boolean;
}

const marks: ReadonlySet<string> = new Set(['ListMark', 'QuoteMark']);

/** The blocks within a note, a quote or an item. */
export function partsIn(parent: SyntaxNode, text: string): NotePart[] {
  const parts: NotePart[] = [];
  for (const block of blocksIn(parent)) {
    const above = parts.at(-1);
    if (above && !above.name && isOnlyName(block)) parts[parts.length - 1] = { ...above, name: block.firstChild };
    else parts.push({ block, name: nameAtEnd(block, text), list: listIn(block, text) });
  }
  return parts;
}

/**
 * The outermost blocks, from which sections are cut. An item with a name is a list of its own there: nobody could embed
 * it else.
 */
export function outermostParts(root: SyntaxNode, text: string): NotePart[] {
  return partsIn(root, text).flatMap((part) => {
    const { block, name, list } = part;
    const names = name ? [] : (list?.items.map((item) => nameOfItem(item, text)) ?? []);
    if (!list || !names.some(Boolean)) return part;
    // A part begins at each item with a name, and right behind it.
    const starts = names.flatMap((itemName, at) => (at === 0 || itemName || names[at - 1] ? at : []));
    return starts.map((from, index) => ({
      block,
      name: names[from] ?? null,
      list: { ...list, items: list.items.slice(from, starts[index + 1]), start: list.start + from },
    }));
  });
}

/** The name at the end of an item's first lines. */
export function nameOfItem(item: SyntaxNode, text: string): SyntaxNode | null {
  const first = item.getChild('Paragraph') ?? item.getChild('Task');
  return first && nameAtEnd(first, text);
}

/** Whether a block, or a row of a table, is nothing but "^name". */
export function isOnlyName(node: SyntaxNode): boolean {
  const { firstChild: first, lastChild: last } = node;
  if (!first || first.from !== last?.from) return false;
  return first.name === dialect.blockId ? first.from === node.from : first.name === 'TableCell' && isOnlyName(first);
}

function blocksIn(parent: SyntaxNode): SyntaxNode[] {
  const blocks: SyntaxNode[] = [];
  for (let node = parent.firstChild; node; node = node.nextSibling) if (!marks.has(node.name)) blocks.push(node);
  return blocks;
}

function listIn(block: SyntaxNode, text: string): ListPart | null {
  if (block.name !== 'BulletList' && block.name !== 'OrderedList') return null;
  const items = block.getChildren('ListItem');
  const mark = block.name === 'OrderedList' ? items[0]?.getChild('ListMark') : null;
  const start = mark ? Number.parseInt(text.slice(mark.from, mark.to), 10) : 1;
  const isTight = !hasBlankLine(items, text) && !items.some((item) => hasBlankLine(blocksIn(item), text));
  return { items, start, isTight };
}

function hasBlankLine(blocks: readonly SyntaxNode[], text: string): boolean {
  return blocks.some((block, index) => {
    const above = blocks[index - 1];
    return above && /\n[ \t>]*\n/.test(text.slice(above.to, block.from));
  });
}

function nameAtEnd(block: SyntaxNode, text: string): SyntaxNode | null {
  const last = block.lastChild;
  switch (block.name) {
    case 'Paragraph':
    case 'Task':
      return last?.name === dialect.blockId && text.slice(last.to, block.to).trim() === '' ? last : null;
    case 'Table':
      return last && isOnlyName(last) ? (last.firstChild?.firstChild ?? null) : null;
    case 'Blockquote':
      return last?.name === 'Paragraph' ? nameAtEnd(last, text) : null;
    case 'BulletList':
    case 'OrderedList':
      return nameBelow(block, text);
    default:
      return null;
  }
}

/** A line "^name" right below a list counts as a line of its last item. */
function nameBelow(list: SyntaxNode, text: string): SyntaxNode | null {
  let last: SyntaxNode | null = list;
  while (last?.type.is('BlockContext')) last = last.lastChild;
  const name = last && nameAtEnd(last, text);
  return name && text[name.from - 1] === '\n' ? name : null;
}
