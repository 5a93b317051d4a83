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
  const rewritten = (path: string, bytes: Uint8Array) => {
    try {
      const text = vault.decode(path, bytes);
      const next = rewriteYaml(text, (base) => mapOf(moved(base)));
      return next === text ? null : next;
    } catch (error) {
      // A base that can't be read shows nothing anyway.
      console.warn(errorText(error));
      return null;
    }
  };
  const bases = [...vault.all()].filter(([path]) => isShown(path) && /^(?:base|table)$/.test(entryKind(path)));
  for (const [path] of bases) {
    const file = vault.snapshot(path);
    const next = file?.bytes ? rewritten(path, file.bytes) : null;
    if (file && next !== null) vault.write(path, next, file.hash);
  }
}
