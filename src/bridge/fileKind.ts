/** What opens a file. */
export type FileKind =
  'base' | 'canvas' | 'sheet' | 'artifact' | 'code' | 'pdf' | 'image' | 'audio' | 'video' | 'markdown' | 'binary';

/**
 * None of these patterns may get the `g` flag: `test` would then remember its position, and the
 * same path could match on one call and fail on the next.
 */
export const basePattern = /\.(base|table)$/i;
export const canvasPattern = /\.canvas$/i;
export const sheetPattern = /\.(csv|tsv|xlsx|xlsm|xls|xlsb|ods)$/i;
export const htmlPattern = /\.html?$/i;
/**
 * Covers js, mjs and cjs, ts and tsx, json and jsonc.
 */
const codePattern = /\.(css|[mc]?js|jsx|tsx?|jsonc?)$/i;
const textPattern = /\.(txt|log|text)$/i;
export const pdfPattern = /\.pdf$/i;
export const imagePattern = /\.(png|jpe?g|webp|avif|gif|bmp|svg|ico)$/i;
const audioPattern = /\.(mp3|wav|og[ga]|m4a|aac|flac)$/i;
const videoPattern = /\.(mp4|webm|mov|m4v|mkv)$/i;
const markdownPattern = /\.(md|markdown)$/i;

/**
 * The first match wins. No extension is in two patterns now, so the order only matters once one is
 * added to a second pattern. Plain text opens as 'code' too.
 */
const kindPatterns: readonly (readonly [FileKind, RegExp])[] = [
  ['base', basePattern],
  ['canvas', canvasPattern],
  ['sheet', sheetPattern],
  ['artifact', htmlPattern],
  ['code', codePattern],
  ['code', textPattern],
  ['pdf', pdfPattern],
  ['image', imagePattern],
  ['audio', audioPattern],
  ['video', videoPattern],
  ['markdown', markdownPattern],
];

/** The kind of a file by its extension. */
export function fileKind(path: string): FileKind {
  // A path without a known extension, such as 'README' or 'a.zip', falls through to 'binary'.
  return kindPatterns.find(([, pattern]) => pattern.test(path))?.[0] ?? 'binary';
}

export const isSheetPath = (path: string): boolean => sheetPattern.test(path);
export const isHtmlPath = (path: string): boolean => htmlPattern.test(path);
/**
 * Narrower than the kind 'code': 'a.txt' has that kind, yet this answers false.
 */
export const isCodePath = (path: string): boolean => codePattern.test(path);
export const isAudioPath = (path: string): boolean => audioPattern.test(path);
export const isVideoPath = (path: string): boolean => videoPattern.test(path);
export const isMarkdownPath = (path: string): boolean => markdownPattern.test(path);

/**
 * Holds fewer extensions than `imagePattern`: bmp and ico count as images but have no entry here.
 */
const imageMimeTypes: ReadonlyMap<string, string> = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['gif', 'image/gif'],
  ['svg', 'image/svg+xml'],
  ['avif', 'image/avif'],
]);

/** What may serve as an icon or a cover. */
export const imageExtensions: readonly string[] = [...imageMimeTypes.keys()];

/** The MIME type of a file with one of the `imageExtensions`; null for any other. */
export function imageMimeType(extension: string): string | null {
  // The lookup is exact, so the extension must come in lower case and without its dot: 'PNG' and
  // '.png' both give null.
  return imageMimeTypes.get(extension) ?? null;
}
