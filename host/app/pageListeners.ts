import { baseName } from '../../src/shared/pathParts';
import { toast, toastError } from '../../src/shared/toast/toast';
import type { PageListeners } from './contentPage';
import { currentRoute, goBack, openFile, openVisit } from './currentRoute';
import { readableFailure } from './failures';
import { passOverOwnCopy } from './ownCopies';
import { presentPeople } from './PeopleAt';
import { conflict, dirtyPath, unsavedPath } from './saving';
import { takeSnapshot } from './snapshot';

/** What was told of a text that can't be saved. It is tried every few seconds, and fails in the same way each time. */
const toldFailures = new Set<string>();

let lastTold: { readonly message: string; readonly dismiss: () => void } | null = null;

/** What the app does when the page tells it something. */
export const pageListeners: PageListeners = {
  navigate(visit) {
    // The page lives on behind the list. Somebody whom it follows must not pull the user out of that.
    if (currentRoute.peek()) openVisit(visit);
  },
  close: goBack,
  explorer: takeSnapshot,
  dirty({ path, dirty }) {
    toldFailures.clear();
    if (dirty) dirtyPath.value = path;
    else if (dirtyPath.peek() === path) dirtyPath.value = null;
  },
  saved({ path }) {
    if (unsavedPath.peek() === path) {
      unsavedPath.value = null;
      if (path === openFile.peek()) passOverOwnCopy();
    }
    if (conflict.peek()?.path === path) conflict.value = null;
    if (lastTold?.message.startsWith(`${path} could not be saved`)) lastTold.dismiss();
  },
  conflict(found) {
    if (found.path === openFile.peek()) conflict.value = found;
    else toast(`${baseName(found.path)} was changed elsewhere. The other version is in ${baseName(found.sidecar)}`);
  },
  error({ message }) {
    const isAbout = (file: string | null) => file !== null && message.startsWith(file);
    const file = openFile.peek();
    if (message.startsWith(`${file} could not be saved`)) unsavedPath.value = file;
    // What is wrong with the open text stands over it, with a way on.
    if (isAbout(file)) return;
    const failure = readableFailure(message);
    if (!toldFailures.has(failure)) lastTold = { message, dismiss: toastError(failure) };
    if (isAbout(dirtyPath.peek())) toldFailures.add(failure);
  },
  presence({ people }) {
    presentPeople.value = people;
  },
};
