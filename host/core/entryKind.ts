import type { VaultEntry } from '../../src/bridge/records/vault';
import { splitExtension } from '../../src/shared/pathParts';

const kinds: ReadonlyMap<string, VaultEntry['kind']> = new Map([
  ['.md', 'md'],
  ['.markdown', 'md'],
  ['.html', 'html'],
  ['.htm', 'html'],
  ['.base', 'base'],
  ['.table', 'table'],
  ['.canvas', 'canvas'],
  ['.csv', 'sheet'],
  ['.tsv', 'sheet'],
  ['.xlsx', 'workbook'],
  ['.xlsm', 'workbook'],
  ['.xls', 'workbook'],
  ['.xlsb', 'workbook'],
  ['.ods', 'workbook'],
]);

/** The class of a file, by its extension in any case. Code, texts and pictures are assets too. */
export function entryKind(name: string): VaultEntry['kind'] {
  return kinds.get(splitExtension(name).extension.toLowerCase()) ?? 'asset';
}
