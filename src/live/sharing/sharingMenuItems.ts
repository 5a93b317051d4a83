import { type ReadonlySignal, signal } from '@preact/signals';
import { copyToClipboard } from '../../shared/copyToClipboard';
import type { MenuEntry } from '../../shared/menu/menuState';
import { shortcutLabel } from '../../shared/shortcuts/shortcutKeys';
import { toastError } from '../../shared/toast/toast';
import { isShared, spaceAtPrefix } from '../../state/sharing/sharedFolders';
import { webLinkFor } from '../webLinks/webLinks';
import { openShareFor } from './SharePopover';
import { endSharingItem } from './shareActions';

const publishTarget = signal<string | null>(null);

/** The folder whose publish dialog is open. Only the desktop draws that dialog. */
export const publishDialogTarget: ReadonlySignal<string | null> = publishTarget;

export function openPublishDialog(folder: string): void {
  publishTarget.value = folder;
  toastError('Publishing a folder is unavailable on mobile');
}

/** What the menu of a file or folder has about sharing. */
export function sharingItems(path: string): MenuEntry[] {
  const link = webLinkFor(path);
  const space = spaceAtPrefix(path);
  const label = isShared(path) ? 'Manage sharing…' : 'Share…';
  return [
    { label, icon: 'users', kbd: shortcutLabel('s', { shift: true }), run: () => openShareFor(path) },
    ...(link
      ? [{ label: 'Copy web link', icon: 'link', run: () => void copyToClipboard(link.url, 'Copied web link') }]
      : []),
    ...(space ? [endSharingItem(space)] : []),
  ];
}

/** What only a folder's menu has. */
export function publishItems(folder: string): MenuEntry[] {
  return [{ label: 'Publish folder…', icon: 'globe', run: () => openPublishDialog(folder) }];
}
