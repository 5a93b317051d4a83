import { errorText } from '../../../src/shared/errorText';
import { isAtOrUnder, movedPath } from '../../../src/shared/pathParts';
import { entryKind } from '../entryKind';
import { isShown } from '../index/noteIndex';
import type { Vault } from '../vault';
import { unquoted } from './expressions/parseExpression';
import { rewriteYaml } from './file/rewriteYaml';
import { type Data, isDataList, isDataMap, mapOf } from './file/yamlData';

/** A condition on a folder, up to the quoted name. */
const namedFolder = /(\binFolder\(\s*|\bfile\.folder\s*[!=]=\s*)("(?:[^"\\]|\\.)*")/g;

/** Lets the filters of saved views follow a folder that has moved: else they would all be empty. */
export function followFolder(vault: Vault, from: string, to: string): void {
  if (!isShown(from) || !isShown(to)) return;
  const movedName = (quoted: string) => {
    const [, start = '', folder = '', end = ''] = /^(\/*)(.*?)(\/*)$/s.exec(unquoted(quoted)) ?? [];
    return isAtOrUnder(folder, from) ? JSON.stringify(start + movedPath(folder, from, to) + end) : quoted;
  };
  const moved = (data: Data): Data => {
    if (typeof data === 'string') return data.replace(namedFolder, (_, head, name) => head + movedName(name));
    if (isDataList(data)) return data.map(moved);
    return isDataMap(data) ? new Map([...data].map(([key, value]) => [key, moved(value)])) : data;
  };
  const bases = [...vault.all()].filter(([path]) => isShown(path) && /^(?:base|table)$/.test(entryKind(path)));
  for (const [path] of bases) {
    try {
      const file = vault.snapshot(path);
      if (!file?.bytes) continue;
      const text = vault.decode(path, file.bytes);
      const next = rewriteYaml(text, (base) => mapOf(moved(base)));
      if (next !== text) vault.write(path, next, file.hash);
    } catch (error) {
      // The move is done: a base that can't be read or written must not make it look failed.
      console.warn(errorText(error));
    }
  }
}
