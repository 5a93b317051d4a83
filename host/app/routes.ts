import { shortDateText } from '../../src/shared/dates/dayLabels';
import { baseName, fileExtensionOf } from '../../src/shared/pathParts';
import { withoutDirectionMarks } from '../../src/shared/text/directionMarks';
import { copyMark } from '../core/files/conflictCopies';

/** Something to open, as the page names it. */
export interface Visit {
  /** A vault path, a web address, or the key of a list. */
  readonly target: string;
  readonly kind: string;
}

/** Leads to a screen of the page. */
interface ScreenRoute {
  readonly kind: 'screen';
  readonly surface: string;
  readonly path: string;
  readonly anchor?: string | undefined;
}

/** Leads to what the app shows by itself. */
export interface FileRoute {
  /** "page" is a page of the vault, "download" a file that nothing here can show. */
  readonly kind: 'page' | 'download';
  readonly path: string;
}

export type Route = ScreenRoute | FileRoute;

/** Where nothing of the app leads: a web address, or something that only the real app has. */
export type OutsideRoute =
  { readonly kind: 'web'; readonly address: string } | { readonly kind: 'missing'; readonly name: string };

/** Screens that no extension leads to. */
const screens = ['folder', 'tasks', 'calendar', 'mail', 'mail-thread', 'mail-compose', 'voice'];

const extensions: Readonly<Record<string, string>> = {
  markdown: 'md markdown',
  base: 'base table',
  canvas: 'canvas',
  sheet: 'csv tsv xlsx xlsm xls xlsb ods',
  code: 'css js mjs cjs jsx ts tsx json jsonc txt log text',
  pdf: 'pdf',
  image: 'png jpg jpeg webp avif gif bmp svg ico',
  audio: 'mp3 wav ogg oga m4a aac flac',
  video: 'mp4 webm mov m4v mkv',
  page: 'html htm',
};

const surfaceByExtension: ReadonlyMap<string, string> = new Map(
  Object.entries(extensions).flatMap(([surface, list]) => list.split(' ').map((extension) => [extension, surface])),
);

/** Where a visit leads: a kind is "note" for any file, or the name of a surface. A folder with a dot in its name looks like a file here. */
export function routeOf({ target, kind }: Visit): Route | OutsideRoute {
  if (kind === 'note' || kind === 'table' || kind === 'canvas') return routeOfFile(target);
  if (kind === 'web') return { kind, address: target };
  const isSurface = screens.includes(kind) || (kind !== 'page' && Object.hasOwn(extensions, kind));
  if (isSurface) return { kind: 'screen', surface: kind, path: target };
  return { kind: 'missing', name: kind };
}

export function isOutside(route: Route | OutsideRoute): route is OutsideRoute {
  return route.kind === 'web' || route.kind === 'missing';
}

function routeOfFile(target: string): Route {
  // Only a board's cards are named like this: "#" may stand in any other file's name.
  const [, board, card] = /^(.+\.canvas)#([^/]+)$/i.exec(target) ?? [];
  if (board) return { kind: 'screen', surface: 'canvas', path: board, anchor: card };
  const surface = surfaceByExtension.get(fileExtensionOf(target));
  if (!surface) return { kind: 'download', path: target };
  return surface === 'page' ? { kind: 'page', path: target } : { kind: 'screen', surface, path: target };
}

/** Screens that aren't named after a file. */
const screenTitles: ReadonlyMap<string, string> = new Map([
  ['tasks', 'Tasks'],
  ['calendar', 'Calendar'],
  ['mail', 'Email'],
  ['mail-thread', 'Email'],
  ['mail-compose', 'New email'],
  ['voice', 'Voice'],
]);

/** Whether its path is the key of a list or a message, and names nothing in the vault. */
export function isAreaScreen(route: Route): boolean {
  return route.kind === 'screen' && screenTitles.has(route.surface);
}

export function routeTitle(route: Route): string {
  const surface = route.kind === 'screen' ? route.surface : '';
  if (surface === 'folder') return baseName(route.path);
  const [version] = copyLabel(route.path)?.split(',') ?? [];
  const copyOf = version ? `${version} of ` : '';
  return screenTitles.get(surface) ?? copyOf + originalTitle(route.path);
}

/** A file's name as people read it: what its icon says already is left out. */
export function fileTitle(path: string): string {
  return withoutDirectionMarks(baseName(path)).replace(
    /(?<=.)\.(md|markdown|html?|table|base|canvas|csv|tsv|xls[xmb]?|ods)$/i,
    '',
  );
}

/** What tells a copy that keeps another version from its file: whose, and of when. Null for all other files. */
export function copyLabel(name: string): string | null {
  const [mark, year, month, day, hour, minute, version = 'Copy'] = copyMark.exec(name) ?? [];
  return mark === undefined ? null : `${version}, ${shortDateText(`${year}-${month}-${day} ${hour}:${minute}`)}`;
}

/** The title of the file that a copy was made of; that of any other file itself. */
export function originalTitle(name: string): string {
  return fileTitle(name.replace(copyMark, ''));
}
