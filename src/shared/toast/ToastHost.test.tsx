import { render } from 'preact';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ToastHost } from './ToastHost';
import { currentToast, dismissToast, liftToasts, takeToastAction, toast, toastError } from './toast';

const host = document.body.appendChild(document.createElement('div'));

beforeEach(() => {
  vi.useFakeTimers();
  render(<ToastHost />, host);
  vi.runAllTimers();
});
afterEach(() => {
  dismissToast();
  vi.useRealTimers();
});

const undo = { label: 'Undo', run: () => {} };

test.each([
  ['anything', () => toast('Moved'), 6000],
  ['an error', () => toast('Not saved', undo, 'error'), 15000],
  ['one that says how long', () => toast('Not saved', undo, 'error', 2000), 2000],
])('%s stays its time, also when it replaces another', (_, show, life) => {
  toast('Before');
  vi.advanceTimersByTime(1500);
  show();
  vi.advanceTimersByTime(life - 1);
  expect(currentToast.value?.text).not.toBe('Before');
  expect(currentToast.value).not.toBeNull();
  vi.advanceTimersByTime(1);
  expect(currentToast.value).toBeNull();
});

test('a toast stays while the focus is in it, and leaves the focus to a text that is tapped away from', () => {
  toast('Moved', undo);
  render(<ToastHost />, host);
  const button = host.querySelector<HTMLElement>('.orvu-toast-action');
  button?.focus();
  vi.advanceTimersByTime(60_000);
  expect(currentToast.value?.text).toBe('Moved');
  button?.blur();
  vi.advanceTimersByTime(6000);
  expect(currentToast.value).toBeNull();
  toast('Moved', undo);
  render(<ToastHost />, host);
  const press = new MouseEvent('mousedown', { bubbles: true, cancelable: true });
  host.querySelector('.orvu-toast-action')?.dispatchEvent(press);
  expect(press.defaultPrevented).toBe(true);
});

test('the action runs once the toast is gone, and may show the next', async () => {
  toast('Moved', { label: 'Undo', run: () => toast(`Back, after ${currentToast.value}`) });
  await vi.waitUntil(() => host.querySelector('.orvu-toast-action'));
  host.querySelector<HTMLElement>('.orvu-toast-action')?.click();
  expect(currentToast.value?.text).toBe('Back, after null');
});

test('what was refused is offered again, beside the reason', async () => {
  let isRefused = true;
  const refuse = () => {
    toastError('The disk is full');
    return !isRefused;
  };
  toast('Moved', { label: 'Undo', run: refuse });
  const press = async () => {
    await vi.waitUntil(() => host.querySelector('.orvu-toast-action'));
    host.querySelector<HTMLElement>('.orvu-toast-action')?.click();
  };
  await press();
  expect(currentToast.value).toMatchObject({ text: 'The disk is full', tone: 'error', action: { label: 'Undo' } });
  isRefused = false;
  await press();
  expect(currentToast.value?.action).toBeUndefined();
});

test('what is refused later is not offered beside something else that was said meanwhile', async () => {
  let refuse = (_: boolean) => {};
  toast('Removed tea', { label: 'Undo', run: () => new Promise<boolean>((resolve) => (refuse = resolve)) });
  const isDone = takeToastAction();
  toast('Removed soup', { label: 'Undo', run: () => {} });
  refuse(false);
  await isDone;
  expect(currentToast.value?.text).toBe('Removed tea');
});

test.each([
  [{ done: 1, total: 4 }, '0.25'],
  [{ done: 0, total: 0 }, undefined],
])('progress of %o fills the bar by %s', async (progress, fill) => {
  toast('Copying', undefined, 'success', undefined, { title: 'Backup', progress });
  await vi.waitFor(() => expect(host.textContent).toContain('Backup'));
  const bar = host.querySelector<HTMLElement>('[role="progressbar"]');
  expect(bar?.style.getPropertyValue('--done')).toBe(fill);
});

test('a toast keeps clear of the foot until its last bar of buttons has gone', () => {
  const screen = document.createElement('div');
  const isLiftedOver = (...bars: string[]) => {
    render(
      bars.map((bar) => <div key={bar} ref={liftToasts} />),
      screen,
    );
    toast('Sent');
    render(<ToastHost />, host);
    return host.querySelector('.orvu-toast-stack')?.matches('.is-lifted');
  };
  expect([isLiftedOver('reply', 'compose'), isLiftedOver('reply'), isLiftedOver()]).toEqual([true, true, false]);
});
