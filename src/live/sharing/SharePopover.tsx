import { openPopover } from '../../shared/popover/popoverState';
import { refreshSharing } from '../../state/sharing/refreshSharing';
import { runShareAction } from './shareActions';
import { type ShareTab, shareTab } from './shareTab';

const popoverOptions = {
  id: 'share',
  side: 'bottom',
  align: 'end',
  label: 'Share',
  class: 'orvu-popover orvu-share',
} as const;

/** Opens the Share popover of a path at a control, as soon as its code has loaded. */
export function openSharePopover(path: string, anchor: HTMLElement, tab: ShareTab = 'people'): void {
  shareTab.value = tab;
  void refreshSharing();
  runShareAction(async () => {
    const { SharePanel } = await import('./SharePanel');
    if (anchor.isConnected) openPopover(anchor, () => <SharePanel path={path} />, popoverOptions);
  });
}

/** Opens the Share popover for menus and shortcuts, at whatever stands for the path on the screen. */
export function openShareFor(path: string): void {
  const ofPath = `[data-path="${CSS.escape(path)}"]`;
  const anchor = [`.orvu-note-share${ofPath}`, `.orvu-tree-row${ofPath}`, '.orvu-note-top']
    .map((selector) => document.querySelector<HTMLElement>(selector))
    .find((element) => element !== null);
  openSharePopover(path, anchor ?? document.body);
}
