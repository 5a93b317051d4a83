import { computed, effect, signal } from '@preact/signals';
import { baseName } from '../../src/shared/pathParts';
import { toastError } from '../../src/shared/toast/toast';
import { chooseTab } from './chosenTab';
import { contentPage } from './contentPage';
import { tellFailure } from './failures';
import { closeFrameOverlay, framedPage } from './framedPage';
import { callHost } from './hostRoute';
import { closeOverlay, isOverlaid } from './overlays';
import { isOutside, type Route, routeOf, type Visit } from './routes';
import { conflict, dirtyPath, saveNow, unsavedPath } from './saving';
import { searchText } from './searchText';
import { isFolder, isListedFolder } from './snapshot';
import { Visits } from './visits';

interface OpenRoute {
  readonly route: Route;
  /** How a person left it. */
  readonly view?: string | undefined;
}

/** Screens that a stray finger could change. */
const surfacesWithModes = ['markdown', 'folder', 'canvas'];

const open = signal<OpenRoute | null>(null);
const isEditing = signal(true);

/** What was opened over the file list; null while the list is in sight. */
export const openedRoute = computed(() => open.value?.route ?? null);

/** What lies over the file list now: a page of the vault may have led to another one. */
export const currentRoute = computed(() => {
  const route = openedRoute.value;
  const framed = framedPage.value;
  return route?.kind === 'page' && route.path === framed?.opened ? { ...route, path: framed.path } : route;
});

/** The file that is open: a folder's page shows the note that has its name. */
export const openFile = computed(() => {
  const route = currentRoute.value;
  if (route?.kind !== 'screen' || route.surface !== 'folder') return route?.path ?? null;
  return `${route.path}/${baseName(route.path)}.md`;
});

/** Null where there is nothing to choose. */
export const openMode = computed<'read' | 'edit' | null>(() => {
  const route = currentRoute.value;
  if (!route) return null;
  if (isVaultPage(route.path)) return route.kind === 'page' ? 'read' : 'edit';
  if (route.kind !== 'screen' || !surfacesWithModes.includes(route.surface)) return null;
  return isEditing.value ? 'edit' : 'read';
});

const visits = new Visits({
  show: (visit, view) => void show(visit, view).catch(tellFailure),
  view: () => contentPage.peek()?.viewState(),
  closeOverlay() {
    if (closeOverlay()) return true;
    const kind = currentRoute.peek()?.kind;
    if (kind === 'page') return closeFrameOverlay();
    return kind === 'screen' && Boolean(contentPage.peek()?.dismissOverlay());
  },
  async isGone(visit) {
    const route = routeOf(visit);
    if (isOutside(route) || (visit.kind !== 'note' && visit.kind !== 'folder')) return false;
    return !(await callHost('exists', route.path).catch(() => true));
  },
});

/** Shows what was open before a reload, or what the address names; from then on whatever is opened. */
export function startRouting(): void {
  effect(() => {
    const page = contentPage.value;
    const { route, view } = open.value ?? {};
    if (route?.kind !== 'screen') {
      // A field is stored when it is left, and a tap on a bar's button leaves none.
      if (document.activeElement instanceof HTMLIFrameElement) document.activeElement.blur();
      saveNow();
      // The page stays as it is behind the list, and a presentation would go on covering that.
      if (document.fullscreenElement) void document.exitFullscreen();
      return;
    }
    const { path, surface, anchor } = route;
    page?.mount({ path, surface, anchor, view, editable: isEditing.peek() });
  });
  visits.start();
  effect(() => {
    if (isOverlaid.value) visits.leaveStepBehind();
  });
}

/** Opens something, at a place that `view` names as `mount` takes it. */
export function openVisit(visit: Visit, view?: string): void {
  const route = routeOf(visit);
  if (visit.kind === 'search') visits.open(visit);
  else if (route.kind === 'web') openOutside(route.address);
  else if (route.kind === 'missing') toastError(`Not in the preview: ${route.name}`);
  else visits.open(visit, view);
}

/** Closes what lies over the open thing, else goes to what was open before. */
export function goBack(): void {
  visits.back();
}

export function switchMode(): void {
  const route = currentRoute.peek();
  if (!route) return;
  const { path } = route;
  if (route.kind === 'page') {
    open.value = { route: { kind: 'screen', surface: 'code', path } };
  } else if (isVaultPage(path)) {
    open.value = { route: { kind: 'page', path } };
  } else {
    isEditing.value = !isEditing.peek();
    contentPage.peek()?.setEditable(isEditing.peek());
  }
}

let lastVisit: Visit | null = null;

async function show(visit: Visit | null, view?: string): Promise<void> {
  lastVisit = visit;
  conflict.value = null;
  // It was left unsaved. Its new editor tells for itself whether it holds more than the file.
  if (visit && visit.target !== openFile.peek()) {
    if (visit.target === dirtyPath.peek()) dirtyPath.value = null;
    if (visit.target === unsavedPath.peek()) unsavedPath.value = null;
  }
  // What was asked about one thing may not stay over the next.
  while (closeOverlay());
  if (visit?.kind === 'search') {
    // The list itself is what shows what was found.
    chooseTab('Files');
    searchText.value = visit.target.replace(/^tag:#?/, '#');
  }
  const route =
    visit && routeOf(visit.kind === 'note' && isListedFolder(visit.target) ? { ...visit, kind: 'folder' } : visit);
  if (!route || isOutside(route) || isVaultItself(route)) {
    open.value = null;
  } else if (route.kind !== 'download') {
    if (!isEditing.peek() && (await isJustMade(route.path))) isEditing.value = true;
    if (visit === lastVisit) open.value = { route, view };
  } else {
    // A folder with a dot in its name looks like a file.
    const { path } = route;
    const isReallyFolder = await isFolder(path);
    if (visit === lastVisit)
      open.value = { route: isReallyFolder ? { kind: 'screen', surface: 'folder', path } : route };
  }
}

/** Whoever was reading, and then makes something, wants to write in that. */
async function isJustMade(path: string): Promise<boolean> {
  const file = await callHost('meta', path).catch(() => null);
  return file !== null && Date.now() - file.ctime_ms < 3000;
}

/** Addresses come from notes and mail that anybody may have written. */
function openOutside(address: string): void {
  if (/^https?:\/\//i.test(address)) window.open(address, '_blank', 'noopener,noreferrer');
  else toastError(`${address} can't be opened`);
}

/** The vault has no folder page: the file list is that. */
function isVaultItself(route: Route): boolean {
  return route.path === '' && (route.kind !== 'screen' || route.surface === 'folder');
}

function isVaultPage(path: string): boolean {
  return routeOf({ target: path, kind: 'note' }).kind === 'page';
}
