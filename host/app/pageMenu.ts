import type { MenuEntry, MenuItem } from '../../src/shared/menu/menuState';
import { baseName } from '../../src/shared/pathParts';
import { type ContentPage, contentPage } from './contentPage';
import { currentRoute, goBack, openVisit } from './currentRoute';
import { tellFailure } from './failures';
import { nodeAt } from './fileRows';
import { askAndRename, itemMenu, type MenuTarget } from './itemMenu';
import { pictureQuestion } from './pictureChoice';
import { isAreaScreen, type Route } from './routes';
import { snapshot } from './snapshot';

/** What a page's style holds, with the label of each value. A page without a value looks as all others do. */
const styleChoices = [
  { key: 'font', label: 'Font', icon: 'type', values: { sans: 'Sans', serif: 'Serif', mono: 'Mono' } },
  {
    key: 'rule',
    label: 'Dividers',
    icon: 'minus',
    values: { line: 'Line', dotted: 'Dotted', dashed: 'Dashed', thick: 'Thick' },
  },
  { key: 'width', label: 'Width', icon: 'maximize-2', values: { normal: 'Normal', full: 'Full' } },
] as const;

/** What can be done with the open file or folder. None for lists and the like. */
export function pageEntries(): readonly MenuEntry[] {
  const route = currentRoute.peek();
  return route && !isAreaScreen(route)
    ? [...itemMenu(menuTarget(route), followItem), 'sep', ...lookEntries(route)]
    : [];
}

/** Asks for another name of the open file or folder. */
export function renameOpenItem(): void {
  const route = currentRoute.peek();
  if (route) askAndRename(menuTarget(route), followItem).catch(tellFailure);
}

/** The open file may be missing in the list, which hides some. */
function menuTarget(route: Route): MenuTarget {
  const { path } = route;
  const isFolder = route.kind === 'screen' && route.surface === 'folder';
  return nodeAt(snapshot.peek()?.root ?? [], path) ?? { p: path, n: baseName(path), d: isFolder };
}

/** Deleting sends the page away first, so it comes back also where the file had to stay. */
function followItem(path: string | null): void {
  const route = currentRoute.peek();
  if (path === null) goBack();
  else if (route)
    openVisit({ target: path, kind: route.kind === 'screen' && route.surface === 'folder' ? 'folder' : 'note' });
}

/** Style and cover of the open note or folder page. None for anything else. */
function lookEntries(route: Route): readonly MenuEntry[] {
  const page = contentPage.peek();
  if (!page || route.kind !== 'screen' || !['markdown', 'folder'].includes(route.surface)) return [];
  const { path, surface } = route;
  // A style belongs to a file: a folder's is that of its note, once it has one.
  const note = surface === 'folder' ? nodeAt(snapshot.peek()?.root ?? [], path)?.fn : path;
  return [...(note === undefined ? [] : styleItems(page, note)), coverItem(page, path), 'sep'];
}

function styleItems(page: ContentPage, path: string): readonly MenuItem[] {
  const style: Readonly<Record<string, string>> = JSON.parse(page.pageStyle(path)) ?? {};
  return styleChoices.map(({ key, label, icon, values }) => {
    const choice = (value: string | undefined, label: string): MenuItem => {
      const kept = Object.entries({ ...style, [key]: value }).filter(([, set]) => set !== undefined);
      const text = kept.length > 0 ? JSON.stringify(Object.fromEntries(kept)) : null;
      return { label, radio: true, checked: style[key] === value, run: telling(() => page.setPageStyle(path, text)) };
    };
    const items = [choice(undefined, 'Default'), ...Object.entries(values).map((entry) => choice(...entry))];
    return { label, icon, items };
  });
}

function coverItem(page: ContentPage, path: string): MenuItem {
  const choose = () => {
    pictureQuestion.value = { title: 'Cover', use: (picture) => page.setCover(path, picture) };
  };
  return {
    label: 'Cover',
    icon: 'image',
    items: [
      { label: 'Choose a picture…', icon: 'image', run: choose },
      { label: 'No cover', icon: 'x', run: telling(() => page.setCover(path, null)) },
    ],
  };
}

/** What the page refuses, it throws. */
function telling(change: () => void): () => void {
  return () => {
    try {
      change();
    } catch (error) {
      tellFailure(error);
    }
  };
}
