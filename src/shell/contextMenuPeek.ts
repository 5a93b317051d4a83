import { sendHostEvent } from '../bridge/hostCall';
import { linkAtPointer } from '../editor/noteEditor/linkTargetAt';
import { cancelPeekClose } from '../state/peeks/hoverPeeks';
import { fitPeekToWindow, openPeek } from '../state/peeks/peeks';

function peekFromContextMenu(event: MouseEvent): void {
  const link = linkAtPointer(event);
  if (!link) return;
  const { kind, target, rect } = link;
  event.preventDefault();
  // The pointer's way to the link has asked for a close, which would take this window away again.
  cancelPeekClose();
  fitPeekToWindow(openPeek(kind, target, rect));
  sendHostEvent('peek', { kind, target });
}

/** A long press or a right click on a link shows a peek in place of the system's menu. */
export function startContextMenuPeeks(): void {
  document.addEventListener('contextmenu', peekFromContextMenu, true);
}
