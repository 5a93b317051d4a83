import '../../src/design/sheets/app.css';
import { expect } from 'vitest';
import { page } from 'vitest/browser';
import { orvuContent } from '../../src/shell/orvuContent';

/** Shows a view, and waits for its header. */
export async function openMail(view: string): Promise<void> {
  orvuContent.mount({ path: view, surface: 'mail', editable: true });
  await expect.element(page.getByLabelText('Search email')).toBeVisible();
}

/** Shows a conversation by itself, and waits for its toolbar. */
export async function openThread(thread: string): Promise<void> {
  orvuContent.mount({ path: thread, surface: 'mail-thread', editable: true });
  await expect.element(page.getByRole('toolbar', { name: 'Conversation' })).toBeVisible();
}

export const button = (name: string) => page.getByRole('button', { name, exact: true }).first();

/** The keys of the rows that are drawn. */
export const rowKeys = () =>
  Array.from(document.querySelectorAll<HTMLElement>('.orvu-mail-row'), (row) => row.dataset.key);

/** The frame of the open message, once it is loaded and measured. */
export async function mailFrame(): Promise<{ readonly frame: HTMLIFrameElement; readonly content: Document }> {
  const find = () => document.querySelector<HTMLIFrameElement>('iframe.orvu-mail-frame');
  await expect.poll(() => find()?.style.height).toBeTruthy();
  const frame = find();
  if (!frame?.contentDocument) throw new Error('The frame is gone');
  return { frame, content: frame.contentDocument };
}
