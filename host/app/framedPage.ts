import { effect, signal } from '@preact/signals';
import { pageProof } from '../core/pageProof';
import { fileAddress, hostSession, watchFiles } from './hostRoute';
import { isOverlaid } from './overlays';

interface FramedPage {
  /** The page that was opened. */
  readonly opened: string;
  /** The one that a link has led to, within the frame. */
  readonly path: string;
  /** Whether a picture lies over all of it. */
  readonly isOverlaid: boolean;
}

/** What the frame of a vault page shows by now. Null without such a frame. */
export const framedPage = signal<FramedPage | null>(null);

/** What somebody has filled in and not sent, by page. */
const filledIn = new Map<string, unknown>();

/** Leads to the page in the frame, and to no other that takes its place. */
let port: MessagePort | null = null;

/** Follows a frame through its links, and keeps what it shows current. The answered function ends that. */
export function followFrame(frame: HTMLIFrameElement, opened: string): () => void {
  const meet = async ({ source, data, ports: [shared] }: MessageEvent) => {
    if (source !== frame.contentWindow || typeof data?.orvuPage !== 'string' || !shared) return;
    const { assetOrigin } = await hostSession();
    // Menus act on what the page names, so one could have another deleted.
    const path: string = data.orvuPage;
    if (data.proof !== pageProof(assetOrigin, path)) return;
    port = shared;
    framedPage.value = { opened, path, isOverlaid: false };
    shared.onmessage = ({ data }) => {
      if (data.fields) filledIn.set(path, data.fields);
      // The browser allows it after a tap only.
      else if (/^https?:/.test(data.link)) open(data.link, '_blank', 'noopener,noreferrer');
      else if (port === shared) framedPage.value = { opened, path, isOverlaid: data.isOverlaid === true };
    };
    if (filledIn.has(path)) shared.postMessage({ fields: filledIn.get(path) });
  };
  addEventListener('message', meet);
  startWatching();
  shownFrame = frame;
  return () => {
    removeEventListener('message', meet);
    framedPage.value = null;
    port = null;
    shownFrame = null;
  };
}

let shownFrame: HTMLIFrameElement | null = null;

/**
 * A page can take the focus whenever it likes, and with it what is typed. One that does so under a menu or a dialog is
 * unloaded until that is closed: in Chromium 156 also hidden frames take it. Menus close when the window loses the focus, so
 * this has to hear of it before them.
 */
export function startKeepingFocus(): void {
  let left: EventTarget | null = null;
  // Each element tells that it has lost the focus, and the window after it.
  const onBlur = (event: FocusEvent) => {
    if (event.target !== window) left = event.target;
    else if (shownFrame && document.activeElement === shownFrame && isOverlaid.value) {
      event.stopImmediatePropagation();
      shownFrame.hidden = true;
      shownFrame.contentWindow?.location.replace('about:blank');
      const focused = left;
      setTimeout(() => focused instanceof HTMLElement && focused.focus({ preventScroll: true }));
    }
  };
  addEventListener('blur', onBlur, { capture: true });
  effect(() => {
    // A menu may lead to a dialog.
    if (!isOverlaid.value) setTimeout(() => !isOverlaid.peek() && void loadAgain());
  });
}

async function loadAgain(): Promise<void> {
  const page = framedPage.peek();
  if (!page || !shownFrame?.hidden) return;
  shownFrame.hidden = false;
  shownFrame.contentWindow?.location.replace(fileAddress(await hostSession(), page.path));
}

let closedAt = 0;

/** Closes what lies over the page; false when there is nothing. Pressed twice, "back" leads out, whatever the page says. */
export function closeFrameOverlay(): boolean {
  const page = framedPage.peek();
  if (!page?.isOverlaid || Date.now() - closedAt < 2000) return false;
  closedAt = Date.now();
  // It may not answer.
  framedPage.value = { ...page, isOverlaid: false };
  port?.postMessage('close');
  return true;
}

let isWatching = false;

/** Style sheets and scripts are those of any page. */
function startWatching(): void {
  if (isWatching) return;
  isWatching = true;
  void watchFiles((events) => {
    const path = framedPage.peek()?.path;
    if (events.some((event) => event.path === path || /\.(css|m?js)$/i.test(event.path))) port?.postMessage('reload');
  });
}
