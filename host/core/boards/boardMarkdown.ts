import type { CanvasEdgeRecord, CanvasNodeRecord } from '../../../src/bridge/records/boards';
import { text } from '../../../src/shared/recordRules';
import { firstPlainLine } from '../../../src/shared/text/fileTitles';
import { isPictureFile } from './boardPicture';
import { outermost, rowsOf } from './boxes';
import { readBoard } from './readBoard';

const oneLine = (value: unknown) => text(value, '').replace(/\s+/g, ' ').trim();

/** What stands for a card in a line: a link where one can lead to it. */
function cardLink(card: CanvasNodeRecord): string {
  switch (card.type) {
    case 'file':
      return `[[${text(card.file, '').replace(/\.md$/i, '')}${text(card.subpath, '')}]]`;
    case 'link':
      return `<${oneLine(card.url)}>`;
    case 'group':
      return `[[#${groupTitle(card)}]]`;
    default:
      return firstPlainLine(text(card.text, '')) || 'Empty card';
  }
}

function groupTitle({ label }: CanvasNodeRecord): string {
  return oneLine(label) || 'Group';
}

function cardBlock(card: CanvasNodeRecord, depth: number): string {
  if (card.type === 'group') return `${'#'.repeat(Math.min(6, depth))} ${groupTitle(card)}`;
  if (card.type === 'text') return text(card.text, '').trimEnd();
  return `${card.type === 'file' && isPictureFile(text(card.file, '')) ? '!' : ''}${cardLink(card)}`;
}

function edgeLine({ label }: CanvasEdgeRecord, to: CanvasNodeRecord): string {
  return `- ${[oneLine(label), '→', cardLink(to)].join(' ').trimStart()}`;
}

/** A board as a note: groups as headings, cards in reading order, and under each card where its edges lead. */
export function boardMarkdown(json: string): string {
  const { cards, edges } = readBoard(json);
  const byId = new Map(cards.toReversed().map((card) => [card.id, card]));
  const edgeLines = new Map<string, string[]>();
  for (const edge of edges) {
    const to = byId.get(edge.toNode);
    if (to) edgeLines.set(edge.fromNode, [...(edgeLines.get(edge.fromNode) ?? []), edgeLine(edge, to)]);
  }
  const blocksOf = (level: readonly CanvasNodeRecord[], depth: number): string[] => {
    const contents = outermost(level, level);
    // A card that followed a group would read as a part of it.
    const ordered = rowsOf([...contents.keys()])
      .flat()
      .sort((a, b) => Number(a.type === 'group') - Number(b.type === 'group'));
    return ordered.flatMap((card) => [
      cardBlock(card, depth),
      edgeLines.get(card.id)?.join('\n') ?? '',
      ...blocksOf(contents.get(card) ?? [], depth + 1),
    ]);
  };
  return blocksOf(cards, 2)
    .filter((block) => block !== '')
    .map((block) => `${block}\n`)
    .join('\n');
}
