/*
 * Turns raw input events into two signals that expire by themselves. Pointer, wheel and key
 * events, or a newly opened path, end idleness and restart a three-minute timer; typing in an
 * editor marks editing for ten seconds after the last input.
 */
import { presenceEditing, presenceIdle, presencePath } from './ownPresence';

const idleAfterMs = 180_000;
const editingForMs = 10_000;

/** Keeps `presenceIdle` and `presenceEditing` true to what the user does. Answers what stops that. */
export function watchActivity(): () => void {
  const stopped = new AbortController();
  // Capture lets the listeners hear events that a handler further down stops; the signal removes
  // them with one abort.
  const options = { capture: true, passive: true, signal: stopped.signal };
  let idleTimer: ReturnType<typeof setTimeout> | undefined;
  let editingTimer: ReturnType<typeof setTimeout> | undefined;

  function onActivity(): void {
    presenceIdle.value = false;
    clearTimeout(idleTimer);
    idleTimer = setTimeout(() => {
      presenceIdle.value = true;
    }, idleAfterMs);
  }

  function onInput({ target }: Event): void {
    if (!(target instanceof Element && target.closest('.cm-content'))) return;
    presenceEditing.value = true;
    clearTimeout(editingTimer);
    editingTimer = setTimeout(() => {
      presenceEditing.value = false;
    }, editingForMs);
  }

  onActivity();
  for (const type of ['pointermove', 'pointerdown', 'wheel', 'keydown']) addEventListener(type, onActivity, options);
  document.addEventListener('beforeinput', onInput, options);
  const stopWatchingPath = presencePath.subscribe((path) => {
    if (path !== null) onActivity();
  });
  return () => {
    stopped.abort();
    stopWatchingPath();
    // A timer left pending would still write to the signals after the stop.
    clearTimeout(idleTimer);
    clearTimeout(editingTimer);
  };
}
