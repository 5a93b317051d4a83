import { signal } from '@preact/signals';
import { fileAddress, hostSession, watchFiles } from './hostRoute';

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

/** Follows a frame through its links, and keeps what it shows current. The answered function ends that. */
export function followFrame(frame: HTMLIFrameElement, opened: string): () => void {
  let isFirst = true;
  const onMessage = async ({ source, data }: MessageEvent) => {
    if (source !== frame.contentWindow) return;
    if (data?.orvuFields && framedPage.peek()?.path === opened) filledIn.set(opened, data.orvuFields);
    if (typeof data?.orvuPage !== 'string') return;
    // A later page may say that it is this one, to read what was typed.
    if (isFirst && filledIn.has(opened)) frame.contentWindow?.postMessage({ orvuFields: filledIn.get(opened) }, '*');
    isFirst = false;
    const root = new URL(fileAddress(await hostSession(), '')).pathname;
    const path = decodeURIComponent(data.orvuPage.slice(root.length));
    // Menus act on what the page names.
    if (data.orvuPage.startsWith(root) && /\.html?$/i.test(path)) {
      framedPage.value = { opened, path, isOverlaid: data.isOverlaid === true };
    }
  };
  addEventListener('message', onMessage);
  shownFrame = frame;
  startWatching();
  return () => {
    removeEventListener('message', onMessage);
    framedPage.value = null;
    shownFrame = null;
  };
}

let closedAt = 0;

/** Closes what lies over the page; false when there is nothing. Pressed twice, "back" leads out, whatever the page says. */
export function closeFrameOverlay(): boolean {
  const page = framedPage.peek();
  if (!page?.isOverlaid || Date.now() - closedAt < 2000) return false;
  closedAt = Date.now();
  // It may not answer.
  framedPage.value = { ...page, isOverlaid: false };
  shownFrame?.contentWindow?.postMessage('orvu-close', '*');
  return true;
}

let shownFrame: HTMLIFrameElement | null = null;
let isWatching = false;

/** Style sheets and scripts are those of any page. */
function startWatching(): void {
  if (isWatching) return;
  isWatching = true;
  void watchFiles((events) => {
    const path = framedPage.peek()?.path;
    if (events.some((event) => event.path === path || /\.(css|m?js)$/i.test(event.path))) {
      shownFrame?.contentWindow?.postMessage('orvu-reload', '*');
    }
  });
}
