import { expect, test } from 'vitest';
import { parseEmailList } from '../../shared/text/mailAddress';
import { newAddresses, parseMailAddressList } from './recipientText';

test.each([
  [
    '"Mira K" < mira@a.example >; b@a.example\r\n',
    [{ name: 'Mira K', addr: 'mira@a.example' }, { addr: 'b@a.example' }],
  ],
  ['K, Mira <mira@a.example>', [{ addr: 'K' }, { name: 'Mira', addr: 'mira@a.example' }]],
  ['  <a@a.example>,,A@a.example', [{ addr: 'a@a.example' }]],
])('the recipients of %j', (text, recipients) => {
  expect(newAddresses([], parseMailAddressList(text))).toEqual(recipients);
});

test('a list of addresses keeps each once, and what is none', () => {
  expect(parseEmailList('A@b.c; a@b.c, word a@b a@.b x@y.z.w')).toEqual({
    valid: ['a@b.c', 'x@y.z.w'],
    invalid: ['word', 'a@b', 'a@.b'],
  });
});
