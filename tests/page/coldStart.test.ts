/*
 * Calls the members of the page's interface one after the other in the same turn as the start, so
 * each has to answer without relying on work put off until later. The calls build on each other:
 * the heading is revealed first, and the file is then inserted there.
 */
import { expect, test, vi } from 'vitest';
import { host } from '../support/pageHost';
import { orvuContent } from '../../src/shell/orvuContent';
import { startPage } from '../support/testPage';

// Nothing is awaited between `init` and the last answer, and the page has what WebKit gives it.
test('members answer from the first call, also without requestIdleCallback', () => {
  vi.stubGlobal('requestIdleCallback', undefined);
  vi.stubGlobal('cancelIdleCallback', undefined);
  host.files.write('Tea.md', 'Green\n\n## Black\n');
  host.files.write('Cup.md', '');
  startPage();
  orvuContent.mount({ path: 'Tea.md', surface: 'markdown', editable: true });

  expect(orvuContent.revealHeading('black')).toBe(true);
  expect(JSON.parse(orvuContent.viewState())).toMatchObject({ scrollTop: expect.any(Number) });
  expect(orvuContent.command('paragraph')).toBe(true);
  expect(orvuContent.insertFile('Cup.md', false)).toBe(true);
  orvuContent.flush();
  // The dot matches no line break, so the link to Cup has to stand on the line of `Black`, where
  // the heading was revealed, and not at the start of the note.
  expect(host.files.read('Tea.md')).toMatch(/^Green\n\n.*Cup.*Black\n$/);

  orvuContent.mount({ path: 'Cup.md', surface: 'code', editable: true });
  expect(orvuContent.command('find')).toBe(true);
});
