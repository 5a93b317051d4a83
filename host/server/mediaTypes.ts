/**
 * Finds the media type for a file name in a fixed table of extensions. The text formats in it,
 * among them JSON and SVG, are marked as UTF-8, so that browsers needn't guess the encoding.
 */
const text = (type: string) => `${type}; charset=utf-8`;

const mediaTypes: Readonly<Record<string, string>> = {
  html: text('text/html'),
  htm: text('text/html'),
  css: text('text/css'),
  js: text('text/javascript'),
  mjs: text('text/javascript'),
  json: text('application/json'),
  canvas: text('application/json'),
  svg: text('image/svg+xml'),
  md: text('text/markdown'),
  markdown: text('text/markdown'),
  txt: text('text/plain'),
  log: text('text/plain'),
  csv: text('text/csv'),
  tsv: text('text/tab-separated-values'),
  xml: text('application/xml'),
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  avif: 'image/avif',
  gif: 'image/gif',
  bmp: 'image/bmp',
  ico: 'image/x-icon',
  pdf: 'application/pdf',
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  ogg: 'audio/ogg',
  oga: 'audio/ogg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  flac: 'audio/flac',
  mp4: 'video/mp4',
  m4v: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
  mkv: 'video/x-matroska',
  wasm: 'application/wasm',
  woff2: 'font/woff2',
  woff: 'font/woff',
  ttf: 'font/ttf',
  otf: 'font/otf',
};

/** The media type of a file, by its extension. */
export function mediaType(name: string): string {
  // `Photo.PNG` gives `png`. Without a dot `lastIndexOf` is -1, so the slice starts at 0 and the
  // whole name counts as the extension: `README` becomes `readme`, which isn't in the table and
  // ends as plain bytes.
  const extension = name.slice(name.lastIndexOf('.') + 1).toLowerCase();
  return mediaTypes[extension] ?? 'application/octet-stream';
}
