import type { MenuEntry } from '../../shared/menu/menuState';

/**
 * A part of the menus of files and folders that features add entries to. "file": what can be made of a file. "publish": for a
 * folder, before "sharing", which files and folders have.
 */
type MenuSection = 'file' | 'publish' | 'sharing';

type BuildItems = (path: string) => readonly MenuEntry[];

const added: { readonly section: MenuSection; readonly build: BuildItems }[] = [];

/** Adds entries to the menus of files and folders. `build` is called whenever one opens. */
export function registerFileMenuItems(section: MenuSection, build: BuildItems): void {
  added.push({ section, build });
}

export function addedItems(section: MenuSection, path: string): MenuEntry[] {
  return added.flatMap((entry) => (entry.section === section ? entry.build(path) : []));
}
