/*
 * Shows the icons of one family or of all, narrows them by a search, and gives the picked one to
 * the target. Family and search decide the list that the grid draws, and the cursor is an index
 * into that list. Keys are handled here for the whole dialog, with the column count that the grid
 * reports back through a ref. Picking or removing an icon stores the choice first and then closes
 * the dialog.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import { TextButton } from '../../shared/controls/TextButton';
import { Modal } from '../../shared/dialog/Modal';
import { defaultIconFamily, iconFamilyAll, iconFamilyById } from '../../shared/icons/iconFamilies';
import { isImeKey } from '../../shared/keyboard';
import { baseName } from '../../shared/pathParts';
import { closeIconPicker, folderOfItemsTarget } from '../../state/explorer/iconPicker';
import { patchWorkspaceState, workspaceState } from '../../state/workspaceState';
import { IconCell, IconGrid } from './IconGrid';
import { familyCount, IconRail } from './IconRail';
import { chooseIcon, chosenIcon, iconChoices, recentIcons, searchIcons } from './iconChoices';

/** How far a key moves the cursor in a grid of so many columns. */
const cursorSteps: Readonly<Record<string, (columns: number) => number>> = {
  ArrowRight: () => 1,
  ArrowLeft: () => -1,
  // A row down is as many cells as stand in a row: with 8 columns, the cursor goes from 3 to 11.
  ArrowDown: (columns) => columns,
  ArrowUp: (columns) => -columns,
  // The endless steps of Home and End are cut to the first and last index in `onKeyDown`.
  Home: () => Number.NEGATIVE_INFINITY,
  End: () => Number.POSITIVE_INFINITY,
};

/**
 * A target that stands for the items of a folder is named by that folder. Where no base name is
 * left, the title speaks of the vault.
 */
function titleFor(path: string): string {
  const folder = folderOfItemsTarget(path);
  return `Icon for ${folder === null ? '' : 'items in '}${baseName(folder ?? path) || 'the vault'}`;
}

/** Reading all catalogues blocks the page, so the dialog appears with the first family, which fills the screen. */
function useChoices(family: string) {
  const [isPainted, setPainted] = useState(false);
  // Effects run after the first render is done, so this brings a second render in which all
  // families may be read.
  useEffect(() => setPainted(true), []);
  const read = family === iconFamilyAll && !isPainted ? defaultIconFamily : family;
  // Depends on `read`, not on `family`, so the list is built again only when what is read changes,
  // not on each typed letter.
  return useMemo(() => iconChoices(read), [read]);
}

/** The dialog in which a target of the icon picker gets its icon. */
export function IconBrowser({ path }: { readonly path: string }) {
  // One object, so that a new family or search puts the cursor back to 0 in the same render. An
  // old index could lie beyond the end of a shorter list.
  const [{ family, search, cursor }, setView] = useState(() => ({
    family: workspaceState().iconFamily,
    search: '',
    cursor: 0,
  }));
  // Read once, when the dialog opens.
  const [recents] = useState(recentIcons);
  const choices = useChoices(family);
  // Kept while only the cursor moves, so that the arrow keys don't search and sort again.
  const found = useMemo(() => searchIcons(choices, search), [choices, search]);
  // `IconGrid` writes this while it renders. A ref is enough, since only the key handler and the
  // grid's own scrolling read it.
  const columns = useRef(1);
  const field = useRef<HTMLInputElement>(null);
  // The dialog has taken the focus by now, and `autofocus` leaves it there.
  useLayoutEffect(() => field.current?.focus(), []);

  const current = chosenIcon(path);
  const familyLabel = iconFamilyById(family)?.label;
  const familyIcon = familyLabel ? `${familyLabel} icon` : 'icon';

  const pick = (value: string | null) => {
    chooseIcon(path, value);
    closeIconPicker();
  };
  const showFamily = (iconFamily: string) => {
    // The search stays, and is applied to the new family.
    setView({ family: iconFamily, search, cursor: 0 });
    // The next dialog opens with this family.
    patchWorkspaceState({ iconFamily });
  };
  const onKeyDown = (event: KeyboardEvent) => {
    const choice = found[cursor];
    const step = cursorSteps[event.key]?.(columns.current);
    // With nothing found, the keys keep their usual effect in the field. A key that belongs to an
    // input method is left alone too, so that Enter can confirm the composed text without picking
    // an icon.
    if (!choice || isImeKey(event) || (step === undefined && event.key !== 'Enter')) return;
    event.preventDefault();
    // No step means Enter here, as the other keys have returned above. A step is held within the
    // list: with 10 icons and 4 columns, down from 8 ends at 9, not 12.
    if (step === undefined) pick(choice.value);
    else setView({ family, search, cursor: Math.max(0, Math.min(found.length - 1, cursor + step)) });
  };

  const remove = <TextButton label="Remove icon" icon="x" mods="mod-danger" large onClick={() => pick(null)} />;
  return (
    <Modal title={titleFor(path)} size="wide" onClose={closeIconPicker} foot={current !== null && remove}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: takes the keys of the field and the buttons inside */}
      <div class="orvu-icon-browser" onKeyDown={onKeyDown}>
        <IconRail family={family} onFamily={showFamily} forVault={path === ''} />
        <div class="orvu-icon-body">
          <input
            ref={field}
            class="orvu-input"
            type="search"
            placeholder={`Search ${familyCount(family).toLocaleString()} ${familyIcon.toLowerCase()}s`}
            aria-label="Search icons"
            autofocus
            autocomplete="off"
            spellcheck={false}
            enterkeyhint="done"
            value={search}
            onInput={({ currentTarget }) => setView({ family, search: currentTarget.value, cursor: 0 })}
          />
          {recents.length > 0 && (
            <div class="orvu-icon-recents">
              {recents.map((value) => (
                <IconCell key={value} value={value} label={value} selected={value === current} onPick={pick} />
              ))}
            </div>
          )}
          <IconGrid choices={found} selected={current} cursor={cursor} columns={columns} onPick={pick} />
          {found.length === 0 && <p class="orvu-empty-body">{`No ${familyIcon} matches “${search}”.`}</p>}
        </div>
      </div>
    </Modal>
  );
}
