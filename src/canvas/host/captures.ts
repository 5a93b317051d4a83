import { canvasPattern } from '../../bridge/fileKind';
import { errorText } from '../../bridge/hostErrors';
import { captureShot } from '../../bridge/services/files';
import { vaultStore } from '../../bridge/vaultStore';
import { refreshTree } from '../../bridge/vaultTree';
import { baseName, dirName } from '../../shared/pathParts';
import { toast, toastError } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { writeNewFile } from '../../state/files/newFile';
import { openNote } from '../../state/navigate';
import type { BoardSession } from '../session';
import { subBoardOf } from '../subBoard';

export type BoardExportKind = 'png' | 'svg' | 'note';

const maxCaptureSide = 4096;

const captureStyle =
  '<style>html,body{margin:0;padding:0;overflow:hidden}svg.orvu-canvas-static{display:block}</style>';
const boardExportPage = '.orvu/cache/canvas-export.html';
const inkExportPage = '.orvu/cache/ink-export.html';

const drawingTag = /<svg class="orvu-canvas-static"[^>]*? width="[\d.]+"[^>]*>/g;
const widthAttribute = / width="([\d.]+)"/;
const heightAttribute = / height="([\d.]+)"/;

/** Settles when the last capture has. They share their page files, so they take turns. */
let lastCapture: Promise<unknown> = Promise.resolve();

/** The host's page of a board, with its drawing in the corner and no larger than a picture may be. */
export function staticPageForCapture(
  page: string,
  largestSide = maxCaptureSide,
): { readonly html: string; readonly width: number; readonly height: number } {
  const [tag = ''] = page.match(drawingTag) ?? [];
  const [fullWidth, fullHeight] = [Number(widthAttribute.exec(tag)?.[1]), Number(heightAttribute.exec(tag)?.[1])];
  if (Number.isNaN(fullWidth + fullHeight)) throw new Error('the canvas render has no size');
  const scale = Math.min(1, largestSide / Math.max(fullWidth, fullHeight));
  const [width, height] = [Math.max(1, Math.round(fullWidth * scale)), Math.max(1, Math.round(fullHeight * scale))];
  const sized = tag.replace(widthAttribute, ` width="${width}"`).replace(heightAttribute, ` height="${height}"`);
  return { html: page.replace(tag, () => sized).replace('</head>', `${captureStyle}</head>`), width, height };
}

function capture(json: string, boardPath: string, pagePath: string, output: string): Promise<string> {
  const written = lastCapture.then(() => {
    const { html, width, height } = staticPageForCapture(vaultStore().canvasStatic(json, boardPath, null, true));
    vaultStore().write(pagePath, html, null);
    return captureShot(pagePath, output, width, height);
  });
  lastCapture = written.catch(() => {});
  return written;
}

/** Each writes a board's file beside it and answers that path. `stem` is the board's path without its extension. */
const exporters: Readonly<
  Record<BoardExportKind, (json: string, path: string, stem: string) => string | Promise<string>>
> = {
  png: (json, path, stem) => capture(json, path, boardExportPage, `${stem}.png`),
  svg(json, path, stem) {
    vaultStore().write(`${stem}.svg`, vaultStore().canvasSvg(json, path), null);
    return `${stem}.svg`;
  },
  note: (json, path, stem) => writeNewFile(dirName(path), baseName(stem), '.md', vaultStore().canvasToMarkdown(json)),
};

/**
 * Exports the board as it is now, and says how it went. A picture takes the place of an earlier one, or of somebody's photo of
 * that name, which goes to the trash; a note never does.
 */
export async function exportBoard({ path, store }: BoardSession, kind: BoardExportKind): Promise<string | null> {
  const stem = path.replace(canvasPattern, '');
  const place = `${stem}.${kind}`;
  let putBack: (() => void) | null = null;
  try {
    if (kind !== 'note' && vaultStore().exists(place)) {
      const trashed = vaultStore().trash(place);
      putBack = () => vaultStore().movePath(trashed, place);
    }
    const written = await exporters[kind](JSON.stringify(store.doc.peek()), path, stem);
    refreshTree();
    if (kind === 'note') openNote(written);
    toast(`Exported to ${written}${putBack === null ? '' : '. The earlier one is in the trash'}`);
    return written;
  } catch (error) {
    withFallback(() => putBack?.(), undefined);
    toastError(`Export failed: ${errorText(error)}`);
    return null;
  }
}

/** A picture of some strokes alone. Answers the written path; the caller reports a failure. */
export async function exportInkPng(
  session: BoardSession,
  strokeIds: Iterable<string>,
  output: string,
): Promise<string> {
  const ink = subBoardOf(session.store.doc.peek(), [], strokeIds).strokes;
  if (ink.length === 0) throw new Error('no ink selected');
  const json = JSON.stringify({ nodes: [], edges: [], orvu: { version: 1, ink } });
  return capture(json, session.path, inkExportPage, output);
}
