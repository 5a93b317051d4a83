import { errorText } from '../../bridge/hostErrors';
import type { CanvasFile } from '../../bridge/records/boards';
import { vaultStore } from '../../bridge/vaultStore';
import { isPlainObject } from '../../shared/recordRules';

/** A text is no board. The message is for people. */
export class CanvasParseError extends Error {
  override readonly name = 'CanvasParseError';
}

/** Some programs begin a text with it. */
const byteOrderMark = '\uFEFF';

/**
 * The board in a file's text. Its records are not checked, so that they go back to the file as they came: a list may hold
 * anything, null included. `readCanvas.ts` has the lookups that leave out what can't be used.
 */
export function parseCanvasText(text: string): CanvasFile {
  const json = text.startsWith(byteOrderMark) ? text.slice(1) : text;
  const value = json.trim() === '' ? {} : parseJson(json);
  if (!isPlainObject(value)) throw new CanvasParseError('A canvas is a JSON object');
  return { ...value, nodes: listOf(value, 'nodes'), edges: listOf(value, 'edges') };
}

/** An empty list in place of something else would wipe that from the file. */
function listOf(board: Readonly<Record<string, unknown>>, key: 'nodes' | 'edges'): [] {
  const list = board[key] ?? [];
  if (!Array.isArray(list)) throw new CanvasParseError(`The "${key}" of a canvas are a list`);
  return list as [];
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    throw new CanvasParseError(errorText(error));
  }
}

/** The text of a board's file, in the host's layout. It begins as the text did whose place it takes. */
export function formatCanvasText(doc: CanvasFile, replaced = ''): string {
  const text = vaultStore().canvasFormat(JSON.stringify(doc));
  return replaced.startsWith(byteOrderMark) ? byteOrderMark + text : text;
}
