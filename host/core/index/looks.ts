import type { DesignSystem, PageLook } from '../../../src/bridge/records/vault';
import { baseName, dirName, joinPath } from '../../../src/shared/pathParts';
import type { Json } from '../host';
import { isObject, settingsFile } from '../settingsFile';
import type { Vault } from '../vault';
import type { NoteIndex } from './noteIndex';

/** Any of these files makes its folder a design system. */
const designFiles = ['system.css', 'system.js', 'GUIDELINES.md'] as const;

/** How vault pages and notes look: what there is, and what was chosen for a path. */
export interface Looks {
  designSystems(): DesignSystem[];
  designSystemFor(path: string): DesignSystem | null;
  pageLook(path: string): PageLook | null;
}

export function vaultLooks(vault: Vault, index: NoteIndex): Looks {
  const layout = settingsFile(vault, '.orvu/explorer.json', ({ folderDesign, pageStyle }) => ({
    folderDesign,
    pageStyle,
  }));
  const preferred = settingsFile(vault, '.orvu/preferences.json', ({ designSystem }) => designSystem);

  function designSystem(dir: string): DesignSystem {
    const inside = (name: string) => (vault.stat(joinPath(dir, name)) ? joinPath(dir, name) : null);
    const [css, js, guidelines] = designFiles;
    const files = { css: inside(css), js: inside(js), guidelines: inside(guidelines), assets: inside('assets') };
    return { name: baseName(dir), dir, ...files };
  }

  function designSystems(): DesignSystem[] {
    const folders = new Set(designFiles.flatMap((name) => index.named(name).map(dirName)));
    return [...folders]
      .filter((folder) => folder !== '')
      .sort()
      .map(designSystem);
  }

  return {
    designSystems,
    designSystemFor(path) {
      const name = nearest(layout().folderDesign, path) ?? preferred();
      return designSystems().find((system) => system.name === name) ?? null;
    },
    pageLook(path) {
      const style = own(layout().pageStyle, path);
      const attrs = ['font', 'rule', 'width'].flatMap((part): PageLook['attrs'] => {
        const value = own(style, part);
        return typeof value === 'string' ? [[`data-${part}`, value]] : [];
      });
      return attrs.length > 0 ? { attrs } : null;
    },
  };
}

/** The entry of a path, else of the nearest folder above it. */
function nearest(entries: Json | undefined, path: string): Json | undefined {
  const entry = own(entries, path);
  return entry !== undefined || path === '' ? entry : nearest(entries, dirName(path));
}

/** Paths are names that others chose: "constructor" may be one. */
function own(entries: Json | undefined, name: string): Json | undefined {
  return isObject(entries) && Object.hasOwn(entries, name) ? entries[name] : undefined;
}
