import '../support/pageHost';
import { expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { host } from '../support/pageHost';
import { TypeAhead } from '../../host/app/TypeAhead';
import { openText, watchTyping } from '../../host/app/typing';
import { orvuContent } from '../../src/shell/orvuContent';
import { startPage } from '../support/testPage';

test('what is typed before a new note is open stands in it', async () => {
  startPage();
  watchTyping(document);
  host.files.write('Tea.md', '');
  const typeAhead = new TypeAhead();
  await userEvent.keyboard('Green{Enter}or bl');
  orvuContent.mount({ path: 'Tea.md', surface: 'markdown', editable: true });
  const text = await openText('Tea.md');
  if (text) typeAhead.moveTo(text);
  await userEvent.keyboard('ack');
  await expect.poll(() => host.files.read('Tea.md')).toBe('Green\nor black');
});
