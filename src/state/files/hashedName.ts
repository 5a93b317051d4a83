import { sha256Hex } from '../../bridge/sha256';
import { baseName } from '../../shared/pathParts';

/**
 * The name under which a picked picture is kept: "My Hut.PNG" gives "my-hut-1a2b3c4d.png", so equal pictures share a
 * file. `fallbackSlug` stands in for a name without letters and digits.
 */
export function hashedName(pickedPath: string, bytes: Uint8Array, extension: string, fallbackSlug: string): string {
  const slug = baseName(pickedPath)
    .replace(/\.[^.]*$/, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
  return `${slug || fallbackSlug}-${sha256Hex(bytes).slice(0, 8)}.${extension}`;
}
