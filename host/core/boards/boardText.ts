/**
 * The text of a board's file: one record on a line, as other programs of the open format write it. Equal boards give equal
 * texts; every key stays, and in its place.
 */
export function boardText(board: unknown): string {
  return spread(board, '\n');
}

/** Spreads what holds records over lines. */
function spread(value: unknown, lineBreak: string): string {
  const inner = `${lineBreak}\t`;
  if (isRecordList(value)) return `[${value.map((record) => inner + JSON.stringify(record)).join()}${lineBreak}]`;
  const holdsRecords = lineBreak === '\n' || Object.values(value ?? {}).some(isRecordList);
  if (typeof value !== 'object' || value === null || Array.isArray(value) || !holdsRecords)
    return JSON.stringify(value);
  const entries = Object.entries(value).map(([key, item]) => `${inner}${JSON.stringify(key)}:${spread(item, inner)}`);
  return entries.length > 0 ? `{${entries.join()}${lineBreak}}` : '{}';
}

function isRecordList(value: unknown): value is readonly object[] {
  return Array.isArray(value) && value.some((item) => typeof item === 'object' && item !== null);
}
