import { currentToast, dismissToast, toast } from '../../src/shared/toast/toast';
import type { PageListeners } from './contentPage';
import { tellFailure } from './failures';
import { goBack, isOpenFile, isOverlaid, openVisit } from './openPlace';
import { fileName } from './places';
import { conflict, dirtyPath } from './saving';

/** What the app does when the page tells it something. */
export const pageListeners: PageListeners = {
  navigate: openVisit,
  close: goBack,
  dirty({ path, dirty }) {
    if (dirty) dirtyPath.value = path;
    else if (dirtyPath.peek() === path) dirtyPath.value = null;
  },
  saved({ path }) {
    if (conflict.peek()?.path === path) conflict.value = null;
  },
  conflict(found) {
    // The same was told as an error already, without a way on.
    if (currentToast.peek()?.text.startsWith(found.path)) dismissToast();
    if (isOpenFile(found.path)) conflict.value = found;
    else toast(`${fileName(found.path)} was changed elsewhere. The other version is in ${fileName(found.sidecar)}`);
  },
  error: ({ message }) => tellFailure(message),
  overlay({ open }) {
    isOverlaid.value = open;
  },
};
