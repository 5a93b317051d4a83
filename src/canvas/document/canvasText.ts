import { errorText } from '../../bridge/hostErrors';
import type { CanvasFile } from '../../bridge/records/boards';
import { vaultStore } from '../../bridge/vaultStore';
import { isPlainObject } from '../../shared/recordRules';

/** A text is no board. The message is for people. */
export class CanvasParseError extends Error {
  override readonly name = 'CanvasParseError';
}

/**
 * The board in a file's text. Its records are not checked, so that they go back to the file as they came: a list may hold
 * anything, null included. `readCanvas.ts` has the lookups that leave out what can't be used.
 */
export function parseCanvasText(text: string): CanvasFile {
  const value = text.trim() === '' ? {} : parseJson(text);
  if (!isPlainObject(value)) throw new CanvasParseError('A canvas is a JSON object');
  const { nodes, edges } = value;
  return { ...value, nodes: Array.isArray(nodes) ? nodes : [], edges: Array.isArray(edges) ? edges : [] };
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    throw new CanvasParseError(errorText(error));
  }
}

/** The text of a board's file, in the host's layout. */
export function formatCanvasText(doc: CanvasFile): string {
  return vaultStore().canvasFormat(JSON.stringify(doc));
}
