/*
 * Draws the frame of the Share popover: what is shared, a switch between two tabs, and the content
 * of the chosen one. The choice lives in the `shareTab` signal, outside the panel, so whoever
 * opens the popover can set it beforehand.
 */
import { folderPathSet } from '../../bridge/vaultTree';
import { SegmentedButtons } from '../../shared/controls/SegmentedButtons';
import { Icon } from '../../shared/icons/Icon';
import { baseName } from '../../shared/pathParts';
import { trapTabFocus } from '../../shared/trapTabFocus';
import { spaceForPath } from '../../state/sharing/sharedFolders';
import { WebLinkPanel } from '../webLinks/WebLinkPanel';
import { PeopleTab } from './PeopleTab';
import { shareTab } from './shareTab';

/**
 * `as const` keeps the ids as literal types, so a picked one can be assigned to `shareTab`.
 */
const tabs = [
  { id: 'people', label: 'People', icon: 'users' },
  { id: 'link', label: 'Web link', icon: 'globe' },
] as const;

/** What the Share popover holds, for a note, a folder or ("") the vault. */
export function SharePanel({ path }: { readonly path: string }) {
  const isFolder = path === '' || folderPathSet.value.has(path);
  // Looked up once for both the badge and the People tab, so the two agree.
  const space = spaceForPath(path);
  // The name drops a final ".md" in either case: "Work/Plan.md" reads "Plan", with the full path
  // in the tooltip.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps Tab among the controls inside
    <div class="orvu-share-panel" onKeyDown={trapTabFocus}>
      <div class="orvu-share-head">
        <Icon name={isFolder ? 'folder' : 'file-text'} />
        <span class="orvu-share-name" title={path || '/'}>
          {path === '' ? 'This vault' : baseName(path).replace(/\.md$/i, '')}
        </span>
        {space && <span class="orvu-badge mod-accent">Shared</span>}
      </div>
      <SegmentedButtons
        label="Share with"
        options={tabs}
        value={shareTab.value}
        onPick={(tab) => (shareTab.value = tab)}
      />
      {shareTab.value === 'people' ? <PeopleTab path={path} space={space} /> : <WebLinkPanel path={path} />}
    </div>
  );
}
