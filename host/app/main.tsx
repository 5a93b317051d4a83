import { effect } from '@preact/signals';
import { type ComponentType, h, render } from 'preact';
import { DialogHost } from '../../src/shared/dialog/DialogHost';
import { provideIconFiles } from '../../src/shared/icons/iconCatalogue';
import { MenuHost } from '../../src/shared/menu/MenuHost';
import { keepMenusIn } from '../../src/shared/menu/placeMenu';
import { startWatchingTaps } from '../../src/shared/secondTap';
import { ToastHost } from '../../src/shared/toast/ToastHost';
import { whenIdle } from '../../src/shared/whenIdle';
import { followAppearance } from './appearance';
import { readPhoneCalendars } from './CalendarTab';
import { ConflictStrip } from './ConflictStrip';
import { contentPage, startPage } from './contentPage';
import { currentRoute, startRouting } from './currentRoute';
import { EditBar } from './EditBar';
import { FileInApp } from './FileInApp';
import { tellFailure } from './failures';
import { startKeepingFocus } from './framedPage';
import { Home } from './Home';
import { fileAddress, hostSession } from './hostRoute';
import { startFileList } from './listState';
import { isOverlaid } from './overlays';
import { startOwnCopies } from './ownCopies';
import { PictureChooser } from './PictureChooser';
import { pageListeners } from './pageListeners';
import { startPulling } from './phoneWidth';
import { RecordingLine } from './RecordingLine';
import { readBundleFile } from './readBundleFile';
import { routeTitle } from './routes';
import { saveNow } from './saving';
import { takeSnapshot } from './snapshot';
import { TopBar } from './TopBar';
import { handOverKeys, watchTyping } from './typing';
import { startWordSearch } from './wordSearch';

/** What is drawn into which element of `index.html`. The page's own frame stands among them and is never moved. */
const parts: Readonly<Record<string, ComponentType>> = {
  surface: Home,
  'top-bar': TopBar,
  recording: RecordingLine,
  notices: ConflictStrip,
  file: FileInApp,
  'edit-bar': EditBar,
  toasts: ToastHost,
  dialogs: DialogHost,
  pictures: PictureChooser,
  hosts: MenuHost,
};

function elementById(id: string): HTMLElement {
  const element = document.getElementById(id);
  if (!element) throw new Error(`index.html has no #${id}`);
  return element;
}

async function start(): Promise<void> {
  const frame = elementById('content');
  if (!(frame instanceof HTMLIFrameElement)) throw new Error('#content is no frame');
  keepMenusIn(elementById('phone'));
  startWatchingTaps();
  startPulling(elementById('corner'));
  startRouting();
  effect(showCurrentRoute);
  effect(coverPage);
  startKeepingFocus();
  startFileList();
  startWordSearch();
  for (const [id, part] of Object.entries(parts)) render(h(part, {}), elementById(id));
  // What is there from the start doesn't slide in.
  requestAnimationFrame(() => elementById('phone').classList.add('is-started'));

  const session = await hostSession();
  provideIconFiles({ readText: readBundleFile, imageUrl: (file) => fileAddress(session, `.orvu/icons/${file}`) });
  const page = await startPage(frame, session, pageListeners);
  followAppearance(page);
  hideSecondBack(page);
  watchTyping(page);
  dimBarsWith(page);
  startOwnCopies();
  readPhoneCalendars();
  // The page's first word on its files comes a moment after its start: too late for a list that is in sight.
  const firstSnapshot = currentRoute.peek() ? undefined : contentPage.peek()?.explorerSnapshot();
  if (firstSnapshot) takeSnapshot(JSON.parse(firstSnapshot));
  addEventListener('pagehide', saveNow);
  addEventListener('beforeunload', (event) => {
    // The browser asks before it throws the text away.
    if (saveNow().length > 0) event.preventDefault();
  });
}

/** The page leads back from a mail for apps without an arrow of their own. Here that would be two, one above the other. */
function hideSecondBack(page: Document): void {
  const style = page.createElement('style');
  style.textContent = '.orvu-mail-toolbar > [data-act="back"] { display: none }';
  page.head.append(style);
}

/** The page's shade under a dialog or a sheet from below ends at its own edge. The bars above and below go on with it. */
function dimBarsWith(page: Document): void {
  const hosts = page.getElementById('hosts');
  const dim = () => {
    const shade = page.documentElement.clientWidth < 600 ? '.orvu-scrim, .orvu-side-sheet' : '.orvu-scrim';
    elementById('screen').classList.toggle('is-dimmed', page.querySelector(shade) !== null);
  };
  if (hosts) new MutationObserver(dim).observe(hosts, { childList: true, subtree: true });
}

/** Where the focus was in the list when something was opened from there. */
let focusInList: Element | null = null;
let isListCovered = false;

/** The page's frame keeps what is pressed in it to itself: a tap that only closes a menu would act on what lies there. */
function coverPage(): void {
  elementById('stage').classList.toggle('is-covered', currentRoute.value === null || isOverlaid.value);
}

/** The page lives on behind the list, where nothing could stop its sound. */
function pauseMedia(): void {
  const page = (elementById('content') as HTMLIFrameElement).contentDocument;
  for (const media of page?.querySelectorAll<HTMLMediaElement>('audio, video') ?? []) media.pause();
}

/** What is open lies over the list, which can't be reached then. */
function showCurrentRoute(): void {
  const route = currentRoute.value;
  const list = elementById('surface');
  const screen = elementById('screen');
  const isOpening = route !== null && !isListCovered;
  isListCovered = route !== null;
  if (isOpening) focusInList = document.activeElement;
  // Whoever has a keyboard goes on with it. After a tap, the on-screen keyboard would come up.
  const hasKeyboard = matchMedia('(hover: hover) and (pointer: fine)').matches;
  const isByKey = hasKeyboard || focusInList?.matches('button:focus-visible');
  // What is typed ahead goes over to its note by itself.
  const isTypedAhead = focusInList?.matches('.phone-type-ahead');
  // Chromium styles every row anew for this, which what opens needn't wait for.
  if (isListCovered) whenIdle(() => Object.assign(list, { inert: isListCovered }), { timeout: 100 });
  else list.inert = false;
  screen.inert = route === null;
  elementById('content').inert = route?.kind !== 'screen';
  screen.classList.toggle('is-open', route !== null);
  screen.dataset.surface = route?.kind === 'screen' ? route.surface : '';
  if (!route) pauseMedia();
  document.title = route ? routeTitle(route) : 'Vault';
  if (!route && focusInList instanceof HTMLButtonElement) focusInList.focus({ preventScroll: true });
  if (route && isByKey && !isTypedAhead) void handOverKeys();
}

start().catch(tellFailure);
