/*
 * Stores drafts under three keys, announces a folder's move and compares what four keys answer.
 */
import { expect, test } from 'vitest';
import '../../tests/support/pageHost';
import { notifyPathMoved } from './files/pathMoves';
import { lineDraft, setLineDraft, startLineDrafts } from './lineDrafts';

test('what was typed for a folder follows it, and stays where the place is only called like it', () => {
  startLineDrafts();
  // Each text is its own key, so an answer tells under which key it was stored.
  for (const key of ['inbox', 'snippets:inbox', 'folder:inbox/home']) setLineDraft(key, key);
  notifyPathMoved('inbox', 'letters');
  expect(['inbox', 'snippets:inbox', 'folder:letters/home', 'folder:inbox/home'].map(lineDraft)).toEqual([
    'inbox',
    'snippets:inbox',
    'folder:inbox/home',
    '',
  ]);
});
