import { IconButton } from '../../src/shared/controls/IconButton';
import { keepFocus } from '../../src/shared/focus';
import { currentRoute, goBack, openFile, openMode, switchMode } from './currentRoute';
import { MoreButton } from './MoreButton';
import { renameOpenItem } from './pageMenu';
import { isAreaScreen, routeTitle } from './routes';
import { dirtyPath } from './saving';
import { isTyping, pressPageKey, startEvent } from './typing';

const modes = {
  read: { icon: 'pencil', label: 'Edit' },
  edit: { icon: 'book-open', label: 'Read' },
} as const;

/** On these screens a finger has no other way to take something back. Texts have the edit bar. */
const screensWithHistory = ['canvas', 'sheet'];

export function TopBar() {
  const route = currentRoute.value;
  const mode = openMode.value;
  const back = (
    // A title that is stored before something else is shown renames its file, and the page would ask for that.
    // biome-ignore lint/a11y/noStaticElementInteractions: the button in it is what is pressed
    <div onMouseDown={keepFocus}>
      <IconButton icon="arrow-left" label="Back" onClick={goBack} />
    </div>
  );
  // Lists and mails have a head of their own, with a title and a menu.
  if (route && isAreaScreen(route)) {
    const isCalendar = route.kind === 'screen' && route.surface === 'calendar';
    return (
      <>
        {back}
        <div class="orvu-spacer" />
        {isCalendar && <IconButton icon="plus" label="New event" onClick={() => void startEvent()} />}
      </>
    );
  }
  const hasHistory = route?.kind === 'screen' && screensWithHistory.includes(route.surface) && mode !== 'read';
  return (
    <>
      {back}
      {route && (
        <h1 dir="auto">
          <button type="button" title="Rename" onClick={renameOpenItem}>
            {routeTitle(route)}
          </button>
        </h1>
      )}
      {route && dirtyPath.value === openFile.value && (
        <span class="phone-dirty" role="img" aria-label="Not saved yet" title="Not saved yet" />
      )}
      <div class="orvu-spacer" />
      {hasHistory && (
        // Whoever writes on a card goes on writing.
        <div
          class="phone-history"
          role="toolbar"
          aria-label="History"
          onMouseDown={(event) => isTyping.peek() && keepFocus(event)}
        >
          <IconButton icon="undo" label="Undo" onClick={() => pressPageKey({ key: 'z' })} />
          <IconButton icon="redo" label="Redo" onClick={() => pressPageKey({ key: 'z', shiftKey: true })} />
        </div>
      )}
      {mode && <IconButton {...modes[mode]} onClick={switchMode} />}
      <MoreButton />
    </>
  );
}
