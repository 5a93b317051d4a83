import { userEvent } from 'vitest/browser';
import { withoutPause } from './withoutPause';

// Runs before each test file of the page. The keys of one call are typed in one go: no autosave falls between them.
const { keyboard } = userEvent;
userEvent.keyboard = (keys) => withoutPause(() => keyboard.call(userEvent, keys));
