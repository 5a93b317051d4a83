import { bundleMethods } from './bundleMethods';
import { chartMethods } from './charts/chartMethods';
import { diagramMethods } from './diagrams/diagramMethods';
import { fileMethods } from './files/fileMethods';
import type { HostOptions, MethodTable } from './host';
import { indexMethods } from './index/indexMethods';
import type { NoteIndex } from './index/noteIndex';
import { linkPreviewMethods } from './linkPreviews';
import { renderMethods } from './render/renderMethods';
import type { Vault } from './vault';

/** What the methods of every area stand on. */
export interface Ground {
  readonly vault: Vault;
  readonly index: NoteIndex;
  readonly options: HostOptions;
}

/** One line for each area of the host. No two tables hold the same name. */
export const areas: readonly ((ground: Ground) => MethodTable)[] = [
  fileMethods,
  indexMethods,
  renderMethods,
  bundleMethods,
  linkPreviewMethods,
  diagramMethods,
  chartMethods,
];
