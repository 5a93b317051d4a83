import { signal } from '@preact/signals';

/** What the page is given once. */
export interface InitOptions {
  readonly bridgeToken: string;
  readonly bundleOrigin: string;
  readonly vaultRoot: string;
  readonly assetOrigin: string;
  readonly userId: string;
  readonly deviceOverrides: object;
}

interface MountRequest {
  readonly path: string;
  readonly surface: string;
  readonly editable: boolean;
  readonly anchor?: string | undefined;
  readonly view?: string | undefined;
}

/** What the app asks of the page. */
export interface ContentPage {
  init(options: InitOptions): void;
  mount(request: MountRequest): void;
  dismissOverlay(): void;
  setEditable(editable: boolean): void;
  /** Saves now, and gives the outcome as JSON text. */
  flush(): string;
  /** Ends the wait for a choice between two versions: the next save puts the person's own over the file. */
  resume(): void;
  /** Runs a command of the editor. */
  command(name: string): boolean;
  /** How the open note can be found again, for `MountRequest.view`. */
  viewState(): string;
}

/** What the page tells, by the name of the event. */
interface PageEvents {
  readonly navigate: { readonly target: string; readonly kind: string };
  readonly close: object;
  readonly dirty: { readonly path: string; readonly dirty: boolean };
  readonly saved: { readonly path: string };
  /** `sidecar` is the copy that holds the version of the disk. */
  readonly conflict: { readonly path: string; readonly sidecar: string };
  readonly error: { readonly message: string };
  readonly overlay: { readonly open: boolean };
}

/** Events without a listener are for apps that do more. */
export type PageListeners = { readonly [Name in keyof PageEvents]: (payload: PageEvents[Name]) => void };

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
