/*
 * Draws the bar from what the page already has: an existing icon becomes a button that changes it,
 * while a missing icon, cover or set of properties becomes a button that adds it. Registered parts
 * receive the same page object in two slots, one among those buttons and one under them.
 */
import { isMarkdownPath } from '../../bridge/fileKind';
import { Icon } from '../../shared/icons/Icon';
import { addCover } from '../../state/explorer/addCover';
import { openIconPicker } from '../../state/explorer/iconPicker';
import { iconAndCover } from '../../state/explorer/pageIcons';
import { preferences } from '../../state/settings/preferences';
import { currentNoteMeta } from '../../state/vault/currentNoteMeta';
import { NoteParts } from '../notePane/noteParts';
import { requestAddProperty } from '../properties/PropertiesPanel';
import { setPropertiesExpanded } from '../properties/propertyFolds';

/** The bar over a page's title: its icon, and buttons for what the page doesn't have yet. */
export function NoteTop({ path, isDir }: { readonly path: string; readonly isDir: boolean }) {
  const { icon, cover, fmPath } = iconAndCover(path, isDir);
  const page = { path, isDir, notePath: fmPath ?? path };
  const pickIcon = () => openIconPicker(path);
  // Adds nothing itself. It leaves the path in a shared signal for the properties panel and
  // unfolds the properties of that same path, so both must name the same page.
  const addProperty = () => {
    requestAddProperty.value = path;
    setPropertiesExpanded(path, true, 'pointer');
  };
  return (
    <div class="orvu-note-top">
      {icon !== null && (
        <button type="button" class="orvu-note-icon" aria-label="Change icon" title="Change icon" onClick={pickIcon}>
          <Icon name={icon} size={32} />
        </button>
      )}
      <div class="orvu-note-cta">
        {icon === null && <AddButton icon="sparkles" label="Add icon" onClick={pickIcon} />}
        {cover === null && <AddButton icon="image" label="Add cover" onClick={() => void addCover(path)} />}
        {!isDir && lacksProperties(path) && (
          <AddButton icon="sliders-horizontal" label="Add property" onClick={addProperty} />
        )}
        <NoteParts slot="headerActions" {...page} />
      </div>
      <NoteParts slot="headerBar" {...page} />
    </div>
  );
}

/**
 * Counts frontmatter keys, so missing metadata, missing frontmatter and an empty one all give 0
 * and show the button. A single key hides it, even if its value is empty. Other kinds of file and
 * the sidebar placement answer false before the metadata is looked up.
 */
function lacksProperties(path: string): boolean {
  if (!isMarkdownPath(path) || preferences.value.propertiesPlacement === 'sidebar') return false;
  return Object.keys(currentNoteMeta(path)?.frontmatter ?? {}).length === 0;
}

function AddButton({ icon, label, onClick }: { icon: string; label: string; onClick: () => void }) {
  return (
    <button type="button" class="orvu-btn mod-sm mod-ghost" onClick={onClick}>
      <Icon name={icon} />
      {label}
    </button>
  );
}
