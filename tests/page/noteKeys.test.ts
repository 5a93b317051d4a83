/*
 * Checks what keys and presses do inside a note: on check boxes, with Tab, on links and on tasks
 * made from a line. Each test writes a note to the host, opens it, acts by keyboard or mouse and
 * looks at the saved file or at the events the host was sent. Files are compared after a flush
 * where a late save could hide a change.
 */
import { beforeAll, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { currentToast } from '../../src/shared/toast/toast';
import { orvuContent } from '../../src/shell/orvuContent';
import { openText, startPage, textbox } from '../support/testPage';

beforeAll(startPage);

/**
 * Flushes first, as typed text reaches the file with a delay. Without it, a check that nothing was
 * changed could pass just because the change was not written yet.
 */
function saved(path: string): string {
  orvuContent.flush();
  return host.files.read(path);
}

test('keys on a check box change nothing else, and Tab walks through a text without writing', async () => {
  const text = '# Start\n\nwords\n\n- [ ] one\n- [ ] two\n';
  host.files.write('Walk.md', text);
  await openText('Walk.md');
  const box = page.getByRole('checkbox', { name: 'Task' }).first();
  await expect.element(box).toBeInTheDocument();
  // Focused directly, since a click would already tick the box.
  (box.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}{Delete}{Backspace}');
  expect(saved('Walk.md')).toBe(text);
  await userEvent.keyboard(' ');
  expect(saved('Walk.md')).toBe(text.replace('[ ] one', '[x] one'));

  // Tabs on until the text has the focus. The bound of 40 ends the loop if that never happens, and
  // the next check then fails.
  for (let stop = 0; stop < 40 && document.activeElement !== textbox().element(); stop++) await userEvent.tab();
  await expect.element(textbox()).toHaveFocus();
  await userEvent.tab();
  await expect.element(textbox()).not.toHaveFocus();
  expect(saved('Walk.md')).toBe(text.replace('[ ] one', '[x] one'));
  await userEvent.click(page.getByText('two'));
  // Here the click has put the caret into the line, so Tab indents it by two spaces, while above,
  // where the text was reached by Tab, it moved on and wrote nothing.
  await userEvent.tab();
  expect(saved('Walk.md')).toContain('\n  - [ ] two');
});

test('whoever moves by keys follows the links of a note, and hears its headings by their words', async () => {
  host.files.write('Soil.md', '# Soil');
  host.files.write('Links.md', '## The **garden**\n\n[[Soil]] and [web](https://example.org)\n\n- [x] done\n');
  await openText('Links.md');
  await expect.element(page.getByRole('heading', { name: 'The **garden**', exact: true })).toBeInTheDocument();
  await expect.element(page.getByRole('link', { name: 'Soil' })).toBeInTheDocument();
  // From here on the note is only read, yet its check box must stay usable and its links must be
  // within reach of Tab.
  orvuContent.setEditable(false);
  await expect.element(page.getByRole('checkbox', { name: 'Task' })).toBeEnabled();
  const web = page.getByRole('link', { name: 'web' });
  await vi.waitFor(() => expect((web.element() as HTMLElement).tabIndex).toBe(0));
  (web.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  // Searches the events as one string, so the address is found whatever the event that carries it
  // is called.
  await expect.poll(() => JSON.stringify(host.events.all)).toContain('https://example.org');
});

test('with Mod held, a press follows a Markdown link in a text that is written on', async () => {
  // Empties the list of events, as the next check is that an address is absent from it.
  host.reset();
  host.files.write('Press.md', 'See [web](https://example.com/a)\n');
  await openText('Press.md');
  await userEvent.click(page.getByText('web', { exact: true }));
  expect(JSON.stringify(host.events.all)).not.toContain('example.com');
  await userEvent.click(page.getByText('web', { exact: true }), { modifiers: ['Control'] });
  await expect.poll(() => JSON.stringify(host.events.all)).toContain('https://example.com/a');
});

test('a finished line becomes a finished task, and its line follows when that is undone', async () => {
  host.files.write('Lines.md', '- [x] Sow beans\n\nend\n');
  await openText('Lines.md');
  await userEvent.click(page.getByText('Sow beans'));
  await userEvent.click(page.getByRole('button', { name: 'Convert to a task note' }));
  // The tick of the line is carried over: "[x]" becomes "status: done" in the new note, and the
  // line itself turns into a link to it.
  await expect.poll(() => host.files.read('Sow beans.md')).toContain('status: done');
  const ring = page.getByRole('button', { name: 'Status: Done' });
  await userEvent.click(ring);
  await expect.poll(() => saved('Lines.md')).toContain('- [ ] [[');
  await userEvent.click(page.getByRole('button', { name: 'Status: Todo' }));
  await expect.poll(() => saved('Lines.md')).toContain('- [x] [[');
  currentToast.value?.action?.run();
  await expect.poll(() => saved('Lines.md')).toContain('- [ ] [[');
});
