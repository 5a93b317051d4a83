/** The text of a board's file. Equal boards give equal texts; every key stays, and in its place. */
export function boardText(board: unknown): string {
  return `${JSON.stringify(board, null, '\t')}\n`;
}
