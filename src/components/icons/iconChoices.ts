import { emojiList, iconNames, iconTags } from '../../shared/icons/iconCatalogue';
import { defaultIconFamily, emojiFamily, iconFamilies, iconFamilyAll } from '../../shared/icons/iconFamilies';
import { iconImageFile, parseIconValue } from '../../shared/icons/iconValue';
import { fuzzyScore, hasWordStartMatch } from '../../shared/text/fuzzyScore';
import { folderOfItemsTarget } from '../../state/explorer/iconPicker';
import { defaultIconOf, iconOf, setDefaultIcon, setIcon } from '../../state/explorer/layoutEntries';
import { pruneVaultIconImages } from '../../state/explorer/vaultIcon';
import { patchUserState, userState } from '../../state/userState';

export interface IconChoice {
  readonly value: string;
  readonly label: string;
  /** Search words, separated by blanks. */
  readonly keywords: string;
}

const iconRecentsLimit = 24;

/** Every icon of a family, or of all families one after the other. */
export function iconChoices(family: string): readonly IconChoice[] {
  if (family === iconFamilyAll) return iconFamilies.flatMap(({ id }) => iconChoices(id));
  if (family === emojiFamily) return emojiList().map(({ u, l, t }) => ({ value: `emoji:${u}`, label: l, keywords: t }));
  const prefix = family === defaultIconFamily ? '' : `${family}:`;
  const tags = iconTags(family);
  return iconNames(family).map((name) => ({ value: prefix + name, label: name, keywords: tags[name] ?? '' }));
}

/** The icons whose name fits the search, best first; then those that only a search word fits. */
export function searchIcons(choices: readonly IconChoice[], search: string): readonly IconChoice[] {
  const query = search.trim().toLowerCase();
  if (query === '') return choices;
  const { compare } = new Intl.Collator();
  const named: { choice: IconChoice; score: number }[] = [];
  const tagged: IconChoice[] = [];
  for (const choice of choices) {
    const match = fuzzyScore(query, choice.label);
    if (match) named.push({ choice, score: match.score });
    else if (hasWordStartMatch(choice.keywords, query)) tagged.push(choice);
  }
  named.sort((a, b) => b.score - a.score || compare(a.choice.label, b.choice.label));
  tagged.sort((a, b) => compare(a.label, b.label));
  return [...named.map(({ choice }) => choice), ...tagged];
}

/** The icons that were chosen lately, newest first. */
export function recentIcons(): readonly string[] {
  return userState().iconRecents.filter((value) => parseIconValue(value) !== null);
}

/** The icon that is set on the picker's target itself. */
export function chosenIcon(target: string): string | null {
  const folder = folderOfItemsTarget(target);
  return (folder === null ? iconOf(target) : defaultIconOf(folder)) ?? null;
}

/** Gives the picker's target an icon; null takes its icon away. */
export function chooseIcon(target: string, value: string | null): void {
  const replaced = chosenIcon(target);
  const folder = folderOfItemsTarget(target);
  if (folder === null) setIcon(target, value);
  else setDefaultIcon(folder, value);
  if (value !== null) {
    const older = userState().iconRecents.filter((recent) => recent !== value);
    patchUserState({ iconRecents: [value, ...older].slice(0, iconRecentsLimit) });
  }
  if (iconImageFile(replaced) !== null) pruneVaultIconImages();
}
