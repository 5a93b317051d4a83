/*
 * Builds a whole board from file names alone. Cards are placed first, column by column, and the
 * edges then find their ends in the map of cards. One counter numbers cards and edges alike, so
 * equal input gives equal ids.
 */
import type { CanvasEdgeRecord, CanvasFile, CanvasNodeRecord } from '../../../src/bridge/records/boards';

const cardSize = 400;
const columnPitch = 560;
const rowPitch = 440;

/** A board of a note, with what links to it on its left and what it links to on its right. No file gets two cards. */
export function noteMap(note: string, linked: readonly string[], linking: readonly string[]): CanvasFile {
  let ids = 0;
  const nextId = () => (++ids).toString(16).padStart(16, '0');
  const cards = new Map<string, CanvasNodeRecord>();
  for (const [column, files] of [[0, [note]] as const, [1, linked] as const, [-1, linking] as const]) {
    // The note comes first and `linked` next, so a file in both lists gets its card on the right,
    // and both of its edges end there.
    const fresh = [...new Set(files)].filter((file) => !cards.has(file));
    for (const [row, file] of fresh.entries()) {
      // Centres each column on the note's height: three files lie at y -440, 0 and 440, two at
      // -220 and 220.
      const [x, y] = [column * columnPitch, (row - (fresh.length - 1) / 2) * rowPitch];
      cards.set(file, { id: nextId(), type: 'file', file, x, y, width: cardSize, height: cardSize });
    }
  }
  const edge = (fromFile: string, toFile: string): CanvasEdgeRecord[] => {
    const [from, to] = [cards.get(fromFile), cards.get(toFile)];
    if (!from || !to || from === to) return [];
    const [fromSide, toSide] = from.x < to.x ? (['right', 'left'] as const) : (['left', 'right'] as const);
    return [{ id: nextId(), fromNode: from.id, fromSide, toNode: to.id, toSide }];
  };
  const edges = [
    ...[...new Set(linked)].flatMap((file) => edge(note, file)),
    ...[...new Set(linking)].flatMap((file) => edge(file, note)),
  ];
  return { nodes: [...cards.values()], edges };
}
