import type { MenuEntry } from '../../shared/menu/menuState';

/**
 * Where features put entries into the menus. "file": what can be made of a file. "publish": for a folder,
 * before "sharing", which files and folders have.
 */
type MenuPlace = 'file' | 'publish' | 'sharing';

type BuildItems = (path: string) => readonly MenuEntry[];

const added: { readonly place: MenuPlace; readonly build: BuildItems }[] = [];

/** Adds entries to the menus of files and folders. `build` is called whenever one opens. */
export function registerFileMenuItems(place: MenuPlace, build: BuildItems): void {
  added.push({ place, build });
}

export function addedItems(place: MenuPlace, path: string): MenuEntry[] {
  return added.flatMap((entry) => (entry.place === place ? entry.build(path) : []));
}
