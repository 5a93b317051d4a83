/*
 * Picks a glyph name for a file from two tables: the extension is looked up first, and the kind
 * serves where that finds nothing.
 */
import { isSheetPath } from '../../bridge/fileKind';
import type { VaultEntry } from '../../bridge/records/vault';
import { fileExtensionOf } from '../../shared/pathParts';

/**
 * Written by glyph and turned round here, so "md markdown" becomes two keys that both give
 * "file-text".
 */
const iconsByExtension: ReadonlyMap<string, string> = new Map(
  Object.entries({
    'file-text': 'md markdown',
    'file-code': 'html htm',
    table: 'table base',
    workflow: 'canvas',
    paintbrush: 'css',
    braces: 'js mjs cjs jsx ts tsx json jsonc',
  }).flatMap(([icon, extensions]) => extensions.split(' ').map((extension) => [extension, icon] as const)),
);

const iconsByKind: Readonly<Record<VaultEntry['kind'], string>> = {
  folder: 'folder',
  md: 'file-text',
  html: 'file-code',
  table: 'table',
  base: 'table',
  sheet: 'sheet',
  workbook: 'sheet',
  canvas: 'workflow',
  asset: 'file',
};

/** The glyph of a file: by its extension, else by what the host takes it for. */
export function fileIconOf(path: string, kind: VaultEntry['kind'] = 'asset'): string {
  // A sheet's path overrides the given kind: "Seeds.ods" passed as an asset gets "sheet".
  return iconsByExtension.get(fileExtensionOf(path)) ?? iconsByKind[isSheetPath(path) ? 'sheet' : kind];
}
