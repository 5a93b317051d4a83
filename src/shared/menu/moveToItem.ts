import { chooseOne } from '../dialog/dialogState';
import { baseName, dirName } from '../pathParts';
import { shortenMiddle } from '../text/shortenMiddle';
import type { MenuItem } from './menuState';

/** What two lines of a menu hold. Deep folders differ at their ends. */
const longestFolder = 48;

/** More folders than anybody looks through in a menu. */
const manyFolders = 40;

const rootLabel = 'Vault root';

/** Lets people choose a folder for an item: from a submenu, or with a search where there are many. "" is the vault's root. */
export function moveToMenuItem(
  path: string,
  folders: readonly string[],
  canTake: (folder: string) => boolean,
  move: (folder: string) => void,
): MenuItem {
  const item = { label: 'Move to…', icon: 'corner-down-right' };
  if (folders.length > manyFolders) {
    const choose = async () => {
      const choices = ['', ...folders].filter(canTake).map((folder) => ({
        value: folder,
        label: baseName(folder) || rootLabel,
        detail: dirName(folder),
        icon: 'folder',
      }));
      const title = `Move ${baseName(path)}`;
      const folder = await chooseOne({ title, searchLabel: 'Search folders', choices });
      if (folder !== null) move(folder);
    };
    return { ...item, run: () => void choose() };
  }
  const target = (folder: string): MenuItem => ({
    label: shortenMiddle(folder, longestFolder) || rootLabel,
    icon: 'folder',
    run: () => move(folder),
  });
  return { ...item, items: [{ ...target(''), disabled: !canTake('') }, ...folders.filter(canTake).map(target)] };
}
