import { expect, test } from 'vitest';
import { askMailStore, giveMailbox } from '../../../tests/support/testMailbox';
import type { BridgeContext } from './bridgeContext';
import { mailAttachment } from './mailAttachment';

const context: BridgeContext = {
  assetOrigin: '',
  call: (_carrier, [method, args]) => Reflect.apply(askMailStore, undefined, [method, args].flat()),
};

test.each([
  ['Plan.PDF', 'application/pdf'],
  ['page.html', ''],
  ['drawing.svg', ''],
])('%s gets a media type only if it cannot run scripts', async (name, type) => {
  await giveMailbox({ threads: [{ key: 't_a', messages: [{ files: [{ name, text: 'bytes' }] }] }], drafts: [] });
  const file = mailAttachment(context, { message: 'm_a_1', part: '1' });
  expect([file.name, file.type, await file.text()]).toEqual([name, type, 'bytes']);
});
