import type { JsonObjectFile } from '../bridge/userFiles';
import { vaultStore } from '../bridge/vaultStore';

/**
 * Writes a settings file anew, over what it held when it was last read. A text that could not be understood stays in a
 * copy beside the file; over one that could not be read nothing is written, since there may be settings in it.
 */
export function replaceJsonFile(path: string, found: JsonObjectFile, text: string): void {
  if (found.kind === 'unreadable') throw found.error;
  const store = vaultStore();
  if (found.kind === 'broken') store.conflictSidecar(path, found.text, '', 'external');
  store.write(path, text, null);
}
