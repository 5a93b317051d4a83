import { signal } from '@preact/signals';
import type { InitOptions, MountRequest, PageEvents } from '../../src/bridge/records/page';

/** What the app asks of the page. */
export interface ContentPage {
  init(options: InitOptions): void;
  mount(request: MountRequest): void;
  /** Whether there was anything to close. */
  dismissOverlay(): boolean;
  setEditable(editable: boolean): void;
  /** Saves now, and gives the outcome as JSON text. */
  flush(): string;
  /** Ends the wait for a choice between two versions: the next save puts the person's own over the file. */
  resume(): void;
  /** Runs a command of the editor. */
  command(name: string): boolean;
  /** How the open note can be found again, for `MountRequest.view`. */
  viewState(): string;
  /** Puts a picture, or a link to a file, at the caret. False when there is no place for it. */
  insertFile(path: string, isImage: boolean): boolean;
  /** What the event "explorer" would bring now, as JSON text. */
  explorerSnapshot(): string;
  /** JSON text, "null" for a page without a style. */
  pageStyle(path: string): string;
  setPageStyle(path: string, styleJson: string | null): void;
  setCover(path: string, picture: string | null): void;
  /** Switches the named sources; the others stay. */
  setCalendarSources(sources: Readonly<Record<string, boolean>>): void;
  setCalendarHidden(names: readonly string[]): void;
  /** Gives the new folder; fails with a text for the user. */
  createCalendarFolder(name: string): string;
}

/** Events for apps that do more than this one. */
type IgnoredEvent = 'overlay' | 'peek' | 'touch';

export type PageListeners = {
  readonly [Name in Exclude<keyof PageEvents, IgnoredEvent>]: (payload: PageEvents[Name]) => void;
};

/** The page in the frame, once it has started. */
export const contentPage = signal<ContentPage | null>(null);

/** Starts the page in the frame, and from then on hands its events to the listeners. Gives its document. */
export async function startPage(
  frame: HTMLIFrameElement,
  options: InitOptions,
  listeners: PageListeners,
): Promise<Document> {
  addEventListener('message', ({ source, origin, data }) => {
    if (source === frame.contentWindow && origin === location.origin) {
      Reflect.get(listeners, data.orvuEvent)?.(data.payload);
    }
  });
  await windowLoaded();
  const page: ContentPage | undefined = Reflect.get(frame.contentWindow ?? {}, 'orvuContent');
  if (!page || !frame.contentDocument) throw new Error('The page could not be loaded');
  page.init(options);
  contentPage.value = page;
  return frame.contentDocument;
}

/** A window has loaded when all its frames have. */
function windowLoaded(): Promise<unknown> | undefined {
  if (document.readyState === 'complete') return undefined;
  return new Promise((resolve) => addEventListener('load', resolve, { once: true }));
}
