import { splitExtension } from '../../../src/shared/pathParts';

const harmlessTypes = new Map([
  ['.pdf', 'application/pdf'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.webp', 'image/webp'],
  ['.gif', 'image/gif'],
  ['.txt', 'text/plain; charset=utf-8'],
]);

/** The media type of a file from a mail, if a browser may show it. None for HTML, SVG and all else that could run scripts. */
export function partType(filename: string): string | undefined {
  return harmlessTypes.get(splitExtension(filename).extension.toLowerCase());
}
