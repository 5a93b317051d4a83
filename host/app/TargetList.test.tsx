/*
 * Renders a `TargetList` into the document of a browser, then checks the text it draws and the
 * route that a click sets.
 */
import { render } from 'preact';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { currentRoute } from './currentRoute';
import { TargetList } from './TargetList';

test('a tab lists its targets with their counts, and a row opens its screen', async () => {
  const targets = [
    { target: 'inbox', kind: 'tasks', label: 'Inbox', icon: 'inbox', count: 0 },
    { target: 'saved:dry', kind: 'tasks', label: 'A dry day', icon: 'sun', count: 3 },
  ];
  const sections = [
    { title: 'Lists', targets },
    { title: 'Folders', targets: [] },
  ];
  render(<TargetList title="Tasks" icon="inbox" sections={sections} />, document.body);
  // The texts join without gaps: Inbox shows no 0, the 3 follows its label, and the empty Folders
  // section leaves no heading.
  expect(page.getByRole('navigation').element().textContent).toBe('TasksListsInboxA dry day3');
  await page.getByText('A dry day').click();
  expect(currentRoute.value).toEqual({ kind: 'screen', surface: 'tasks', path: 'saved:dry' });
});
