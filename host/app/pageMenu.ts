import type { MenuEntry, MenuItem } from '../../src/shared/menu/menuState';
import { type ContentPage, contentPage } from './contentPage';
import { tellFailure } from './failures';
import { nodeAt } from './fileRows';
import { openPlace } from './openPlace';
import { pictureQuestion } from './pictureChoice';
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

/** Style and cover of the open note or folder page. None for anything else. */
export function pageEntries(): readonly MenuEntry[] {
  const page = contentPage.peek();
  const place = openPlace.peek();
  if (!page || place?.kind !== 'screen' || !['markdown', 'folder'].includes(place.surface)) return [];
  const { path, surface } = place;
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
