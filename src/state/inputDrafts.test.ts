/*
 * Moves a folder and reads the drafts back; the listener must be registered before the move is
 * announced.
 */
import { expect, test } from 'vitest';
import '../../tests/support/pageHost';
import { notifyPathMoved } from './files/pathMoves';
import { inputDraft, setInputDraft, startInputDrafts } from './inputDrafts';

test('what was typed for a folder follows it, and stays where the place is only called like it', () => {
  startInputDrafts();
  for (const key of ['inbox', 'snippets:inbox', 'folder:inbox/home']) setInputDraft(key, key);
  notifyPathMoved('inbox', 'letters');
  // Text equals its old key, so "folder:letters/home" answering "folder:inbox/home" shows that the
  // key alone moved.
  expect(['inbox', 'snippets:inbox', 'folder:letters/home', 'folder:inbox/home'].map(inputDraft)).toEqual([
    'inbox',
    'snippets:inbox',
    'folder:inbox/home',
    '',
  ]);
});
