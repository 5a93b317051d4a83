import type { CanvasNodeRecord } from '../../bridge/records/boards';
import { filePathSet } from '../../bridge/vaultTree';
import { text } from '../../shared/recordRules';
import { resolveLinkTarget } from '../../state/vault/linkTargets';

/** The path of a card's file as the vault spells it: an "ä" may be written in two ways, and sync tools change it. */
export function cardFile({ file }: Pick<CanvasNodeRecord, 'file'>): string {
  const path = text(file, '');
  if (filePathSet.value.has(path) || path.normalize('NFD') === path.normalize('NFC')) return path;
  const found = resolveLinkTarget(path);
  return found !== null && found.normalize() === path.normalize() ? found : path;
}
