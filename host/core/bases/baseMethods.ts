import type { BaseCalls, BaseEditOp } from '../../../src/bridge/records/bases';
import { baseName } from '../../../src/shared/pathParts';
import { entryKind } from '../entryKind';
import { failure, notFound } from '../failures';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { Bases } from './Bases';
import { editBase } from './file/editBase';

/** Saved views over the vault's files, and edits of them. */
export function baseMethods({ vault, index }: HostContext): MethodTable {
  const bases = new Bases(vault, index);

  function baseFile(path: string): string {
    if (!isBasePath(path)) throw failure(`${path} is no base`);
    return path;
  }

  return {
    base(spec: string, thisPath: string | undefined, view = 0) {
      return bases.evaluate(spec.includes('\n') ? spec : vault.text(baseFile(spec)), thisPath ?? null, view);
    },
    baseUpdate(path: string, edits: readonly BaseEditOp[]) {
      const file = vault.snapshot(baseFile(path));
      if (!file) throw notFound(path);
      const source = file.bytes ? vault.decode(path, file.bytes) : vault.text(path);
      const next = editBase(source, edits);
      if (next !== source) vault.write(path, next, file.hash);
    },
    baseUpdateSource: editBase,
    query: (text: string) => bases.query(isBasePath(text.trim()) ? vault.text(text.trim()) : text, null),
  } satisfies Answers<BaseCalls>;
}

function isBasePath(text: string): boolean {
  return !text.includes('\n') && ['base', 'table'].includes(entryKind(baseName(text)));
}
