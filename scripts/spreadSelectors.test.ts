import { expect, test } from 'vitest';
import { spreadSelectorsIn } from './spreadSelectors';

test.each([
  [':is(.a,.b):before,.c', '.a:before,.b:before,.c'],
  [':is(.a,.b)>:is(ul,ol)[id]', '.a>ul[id],.a>ol[id],.b>ul[id],.b>ol[id]'],
  [':is(.a:not(.x>*),.b:not(.y)) p', '.a:not(.x>*) p,.b:not(.y) p'],
  [':is(.a,p) :is(b,i)[title="x,y"]', ':is(.a,p) b[title="x,y"],:is(.a,p) i[title="x,y"]'],
])('%s is spread', (selector, spread) => {
  const sheet = (list: string) => `a{top:0}@media (width<9px){${list}{content:":is(a,b)"}}`;
  expect(spreadSelectorsIn(sheet(selector))).toBe(sheet(spread));
});

test.each([':is(.a,p)', ':is(.a .b,.c .d)', '.a:is(p,li)', '.a:not(.b :is(p,li))', '.a:has(>:is(p,li))'])(
  '%s would mean something else, and stays',
  (selector) => expect(spreadSelectorsIn(`${selector}{top:0}`)).toBe(`${selector}{top:0}`),
);
