/*
 * Answers the calls about boards by handing each to the code that does the work. Boards, requests
 * and operations arrive as JSON text, parsed either here or by the function called.
 * `canvasFromNotes` is the one that writes to the vault; the others return their result to the
 * caller.
 */
import type { BoardCalls } from '../../../src/bridge/records/boards';
import { stripFragment } from '../../../src/shared/text/linkText';
import { failure } from '../failures';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { boardMarkdown } from './boardMarkdown';
import { boardPage, boardPicture, boardSvg } from './boardPicture';
import { boardText } from './boardText';
import { noteMap } from './noteMap';
import { applyOperations } from './operations/applyOperations';

/** The files, operations and pictures of boards. */
export function boardMethods({ vault, index }: HostContext): MethodTable {
  return {
    canvasFormat: (document: string) => boardText(JSON.parse(document)),
    canvasFromNotes(path: string, request: string, expectedHash: '') {
      const note = String(JSON.parse(request).from_note);
      const meta = index.meta(note);
      if (!meta) throw failure(`${note} does not exist`);
      // Targets are looked up as seen from the note, and those without a file drop out through the
      // empty list. Links to two headings of one file give its path twice.
      const linked = meta.links.flatMap(({ target }) => index.find(stripFragment(target), note) ?? []);
      vault.write(path, boardText(noteMap(note, linked, index.backlinks(note))), expectedHash);
    },
    canvasStatic: (document: string, _path: string, _extra: unknown, capture: boolean) =>
      capture ? boardPage(vault, document) : boardPicture(vault, document, false),
    canvasOps: (document: string, operations: string) => applyOperations(document, JSON.parse(operations)),
    canvasSvg: (document: string) => boardSvg(vault, document),
    canvasToMarkdown: boardMarkdown,
  } satisfies Answers<BoardCalls>;
}
