import { markdownNodeNames } from '../../../src/editor/dialect/nodeNames';
import { headingLimit } from '../../../src/shared/fileLimits';
import { headingText } from './headingText';
import { type Outline, parseOutline } from './outlineParser';

/** One of a note's outermost blocks, such as a paragraph or a whole list. */
export interface NoteBlock {
  /** Where its first line begins in the text. All other positions count from there. */
  readonly from: number;
  /** What the block says, when it is a heading. */
  readonly heading: { readonly level: number; readonly text: string; readonly from: number } | null;
  /** Null when there is nothing of the kind. */
  readonly facts: BlockFacts | null;
}

interface BlockFacts {
  readonly tags: readonly string[];
  readonly links: readonly NoteLink[];
  readonly blocks: readonly string[];
  readonly tasks: readonly boolean[];
}

export interface NoteLink {
  readonly target: string;
  readonly embed: boolean;
  readonly from: number;
  readonly to: number;
}

/** A text that was read. */
export interface NoteReading {
  readonly blocks: readonly NoteBlock[];
  /** False when something was passed over, as only crafted texts need it. */
  readonly isWhole: boolean;
  /** What reading more of the same note may still cost. */
  readonly stepsLeft: number;
}

const { tag, blockId, embed, wikilinkTarget } = markdownNodeNames;
const headingLevels: ReadonlyMap<string, number> = new Map([
  ...[1, 2, 3, 4, 5, 6].map((level) => [`ATXHeading${level}`, level] as const),
  ...[1, 2].map((level) => [`SetextHeading${level}`, level] as const),
]);

type Node = NonNullable<Outline['tree']>['topNode'];

/** `steps` is what the text may cost, when it is a part of a note. */
export function readBlocks(text: string, steps?: number): NoteReading {
  const { tree, stepsLeft } = parseOutline(text, steps);
  const blocks: NoteBlock[] = [];
  let headings = 0;
  for (let node = tree?.topNode.firstChild; node; node = node.nextSibling) {
    const from = text.lastIndexOf('\n', node.from) + 1;
    const level = headingLevels.get(node.name);
    const isRead = level !== undefined && ++headings <= headingLimit;
    const heading = isRead
      ? { level, text: headingText(text.slice(node.from, node.to)), from: node.from - from }
      : null;
    blocks.push({ from, heading, facts: readBlockFacts(node, text, from) });
  }
  return { blocks, isWhole: tree !== null && stepsLeft >= 0 && headings <= headingLimit, stepsLeft };
}

function readBlockFacts(block: Node, text: string, start: number): BlockFacts | null {
  let facts: { -readonly [Part in keyof BlockFacts]: BlockFacts[Part][number][] } | null = null;
  block.cursor().iterate((node) => {
    const { name, from, to } = node;
    if (name !== tag && name !== blockId && name !== 'TaskMarker' && name !== wikilinkTarget) return;
    facts ??= { tags: [], links: [], blocks: [], tasks: [] };
    if (name === tag) facts.tags.push(text.slice(from + 1, to));
    else if (name === blockId) facts.blocks.push(text.slice(from + 1, to));
    else if (name === 'TaskMarker') facts.tasks.push(text[from + 1] !== ' ');
    else {
      const isEmbed = node.node.parent?.name === embed;
      facts.links.push({ target: text.slice(from, to), embed: isEmbed, from: from - start, to: to - start });
    }
  });
  return facts;
}
