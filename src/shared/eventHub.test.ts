/*
 * Checks who hears a value from `EventHub` when listeners repeat, leave or throw during a
 * delivery.
 */
import { expect, test } from 'vitest';
import { EventHub } from './eventHub';

test('listeners hear values in order, once each, and until they leave', () => {
  const hub = new EventHub<number>();
  const heard: string[] = [];
  const first = (value: number) => heard.push(`first ${value}`);
  hub.on(first);
  // Removes itself and the third listener during the first delivery, so the third hears nothing at
  // all. `first` was added twice but is heard once per value.
  const leave = hub.on((value) => {
    heard.push(`second ${value}`);
    leave();
    leaveThird();
  });
  const leaveThird = hub.on((value) => heard.push(`third ${value}`));
  hub.on(first);
  hub.deliver(1);
  hub.deliver(2);
  expect(heard).toEqual(['first 1', 'second 1', 'first 2']);
});

test('a failing listener ends a delivery, unless all must hear of it', () => {
  const hub = new EventHub<number>();
  const heard: number[] = [];
  const errors: unknown[] = [];
  hub.on(() => {
    throw new Error('no');
  });
  hub.on((value) => heard.push(value));
  // The throw comes before the second listener's turn, so 1 is missing from `heard`.
  expect(() => hub.deliver(1)).toThrow('no');
  hub.deliverToAll(2, (error) => errors.push(error));
  expect(heard).toEqual([2]);
  expect(errors).toEqual([new Error('no')]);
});
