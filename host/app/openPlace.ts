import { computed, effect, signal } from '@preact/signals';
import { baseName } from '../../src/shared/pathParts';
import { toastError } from '../../src/shared/toast/toast';
import { chooseTab } from './chosenTab';
import { contentPage } from './contentPage';
import { tellFailure } from './failures';
import { callHost } from './hostRoute';
import { closePictureQuestion, pictureQuestion } from './pictureChoice';
import { isElsewhere, type Place, placeOf, type Visit } from './places';
import { conflict, dirtyPath, saveNow, unsavedPath } from './saving';
import { searchText } from './searchText';
import { isFolder, isListedFolder } from './snapshot';
import { Visits } from './visits';

interface OpenPlace {
  readonly place: Place;
  /** How a person left it. */
  readonly view?: string | undefined;
}

/** Screens that a stray finger could change. */
const surfacesWithModes = ['markdown', 'folder', 'canvas'];

const open = signal<OpenPlace | null>(null);
const isEditing = signal(true);

/** Whether a menu, a dialog or the like lies over what the page shows. */
export const isOverlaid = signal(false);

/** What lies over the file list; null while the list is in sight. */
export const openPlace = computed(() => open.value?.place ?? null);

/** The file that is open: a folder's page shows the note that has its name. */
export const openFile = computed(() => {
  const place = openPlace.value;
  if (place?.kind !== 'screen' || place.surface !== 'folder') return place?.path ?? null;
  return `${place.path}/${baseName(place.path)}.md`;
});

/** Null where there is nothing to choose. */
export const openMode = computed<'read' | 'edit' | null>(() => {
  const place = openPlace.value;
  if (!place) return null;
  if (isVaultPage(place.path)) return place.kind === 'page' ? 'read' : 'edit';
  if (place.kind !== 'screen' || !surfacesWithModes.includes(place.surface)) return null;
  return isEditing.value ? 'edit' : 'read';
});

const visits = new Visits({
  show: (visit, view) => void show(visit, view).catch(tellFailure),
  view: () => contentPage.peek()?.viewState(),
  closeOverlay() {
    if (pictureQuestion.peek()) {
      closePictureQuestion();
      return true;
    }
    const isInSight = isOverlaid.peek() || openPlace.peek()?.kind === 'screen';
    return isInSight && Boolean(contentPage.peek()?.dismissOverlay());
  },
  async isGone(visit) {
    const place = placeOf(visit);
    if (isElsewhere(place) || (visit.kind !== 'note' && visit.kind !== 'folder')) return false;
    return !(await callHost('exists', place.path).catch(() => true));
  },
});

/** Shows what was open before a reload, or what the address names; from then on whatever is opened. */
export function startPlaces(): void {
  effect(() => {
    const page = contentPage.value;
    const { place, view } = open.value ?? {};
    if (place?.kind !== 'screen') {
      // A field is stored when it is left, and a tap on a bar's button leaves none.
      if (document.activeElement instanceof HTMLIFrameElement) document.activeElement.blur();
      saveNow();
      // The page stays as it is behind the list, and a presentation would go on covering that.
      if (document.fullscreenElement) void document.exitFullscreen();
      return;
    }
    const { path, surface, anchor } = place;
    page?.mount({ path, surface, anchor, view, editable: isEditing.peek() });
  });
  visits.start();
}

/** Opens something, at a place that `view` names as `mount` takes it. */
export function openVisit(visit: Visit, view?: string): void {
  const place = placeOf(visit);
  if (visit.kind === 'search') visits.open(visit);
  else if (place.kind === 'web') openOutside(place.address);
  else if (place.kind === 'missing') toastError(`Not in the preview: ${place.name}`);
  else visits.open(visit, view);
}

/** Closes what lies over the open thing, else goes to what was open before. */
export function goBack(): void {
  visits.back();
}

export function switchMode(): void {
  const place = openPlace.peek();
  if (!place) return;
  const { path } = place;
  if (place.kind === 'page') {
    open.value = { place: { kind: 'screen', surface: 'code', path } };
  } else if (isVaultPage(path)) {
    open.value = { place: { kind: 'page', path } };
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
  closePictureQuestion();
  if (visit?.kind === 'search') {
    // The list itself is what shows what was found.
    chooseTab('Files');
    searchText.value = visit.target.replace(/^tag:#?/, '#');
  }
  const place =
    visit && placeOf(visit.kind === 'note' && isListedFolder(visit.target) ? { ...visit, kind: 'folder' } : visit);
  if (!place || isElsewhere(place) || isVaultItself(place)) {
    open.value = null;
  } else if (place.kind !== 'download') {
    open.value = { place, view };
  } else {
    // A folder with a dot in its name looks like a file.
    const { path } = place;
    const isReallyFolder = await isFolder(path);
    if (visit === lastVisit)
      open.value = { place: isReallyFolder ? { kind: 'screen', surface: 'folder', path } : place };
  }
}

/** Addresses come from notes and mail that anybody may have written. */
function openOutside(address: string): void {
  if (/^https?:\/\//i.test(address)) window.open(address, '_blank', 'noopener,noreferrer');
  else toastError(`${address} can't be opened`);
}

/** The vault has no folder page: the file list is that. */
function isVaultItself(place: Place): boolean {
  return place.path === '' && (place.kind !== 'screen' || place.surface === 'folder');
}

function isVaultPage(path: string): boolean {
  return placeOf({ target: path, kind: 'note' }).kind === 'page';
}
