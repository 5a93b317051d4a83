import { toast } from '../../src/shared/toast/toast';
import type { PageListeners } from './contentPage';
import { tellFailure } from './failures';
import { goBack, isOverlaid, openFile, openVisit } from './openPlace';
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
    if (found.path === openFile.peek()) conflict.value = found;
    else toast(`${fileName(found.path)} was changed elsewhere. The other version is in ${fileName(found.sidecar)}`);
  },
  error({ message }) {
    const file = openFile.peek();
    // What is wrong with the open text stands over it, with a way on.
    if (file === null || !message.startsWith(file)) tellFailure(message);
  },
  overlay({ open }) {
    isOverlaid.value = open;
  },
};
