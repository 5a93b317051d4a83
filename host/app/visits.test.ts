import { afterEach, expect, test, vi } from 'vitest';
import type { Visit } from './routes';
import { Visits } from './visits';

const tea: Visit = { target: 'Notes/Tea & co.md', kind: 'note' };
const inbox: Visit = { target: 'inbox', kind: 'tasks' };

const listen = vi.spyOn(window, 'addEventListener');

afterEach(() => {
  for (const [type, listener] of listen.mock.calls) {
    if (listener && ['popstate', 'pagehide'].includes(type)) removeEventListener(type, listener);
  }
});

/** A phone that shows what it is told to. Its user scrolls: `view` is where to. */
function phone() {
  const screen = { visit: null as Visit | null, view: undefined as string | undefined, changes: 0, isOverlaid: false };
  const visits = new Visits({
    show: (visit, view) => Object.assign(screen, { visit, view, changes: screen.changes + 1 }),
    view: () => screen.view,
    isGone: async ({ target }) => target === 'Old.md',
    closeOverlay() {
      const wasOpen = screen.isOverlaid;
      screen.isOverlaid = false;
      return wasOpen;
    },
  });
  return { screen, visits };
}

test('back and forward find everything as it was left, also after a reload', async () => {
  history.replaceState(null, '');
  const { screen, visits } = phone();
  visits.start();
  expect(screen.visit).toBeNull();

  visits.open(tea);
  screen.view = 'far down';
  // A note that was renamed while it was open is passed over.
  visits.open({ target: 'Old.md', kind: 'note' });
  visits.open(inbox);
  // What is open already is no further step.
  visits.open(inbox);
  expect(screen).toMatchObject({ visit: inbox, view: undefined });
  visits.back();
  await expect.poll(() => screen).toMatchObject({ visit: tea, view: 'far down' });

  const { changes } = screen;
  for (const back of [() => visits.back(), () => history.back()]) {
    screen.isOverlaid = true;
    back();
    await expect.poll(() => screen.isOverlaid).toBe(false);
    await expect.poll(() => history.state.visit).toEqual(tea);
  }
  expect(screen.changes).toBe(changes);

  const reloaded = phone();
  reloaded.visits.start();
  expect(reloaded.screen).toMatchObject({ visit: tea, view: 'far down' });
  history.forward();
  await expect.poll(() => reloaded.screen.visit).toEqual(inbox);
});

test('a link opens its file with the list behind it, and leaves the scene alone', async () => {
  const link = new URL(location.href);
  link.searchParams.delete('kind');
  link.searchParams.set('as', 'first');
  link.searchParams.set('open', tea.target);
  history.pushState(null, '', link);

  const { screen, visits } = phone();
  visits.start();
  expect(screen.visit).toEqual(tea);
  expect(new URL(location.href).searchParams.get('open')).toBe(tea.target);
  visits.back();
  await expect.poll(() => screen.visit).toBeNull();
  expect(new URL(location.href).searchParams.get('open')).toBeNull();
  expect(new URL(location.href).searchParams.get('as')).toBe('first');
});

test('over the first list, "back" closes what lies there, and else leaves the app in one step', async () => {
  history.replaceState(null, '', '#outside');
  history.pushState(null, '', '#app');
  const { screen, visits } = phone();
  visits.start();
  for (let time = 0; time < 2; time++) {
    visits.leaveStepBehind();
    screen.isOverlaid = true;
    const place = history.state;
    history.back();
    await expect.poll(() => screen.isOverlaid).toBe(false);
    await expect.poll(() => history.state).toEqual(place);
  }
  visits.open(tea);
  history.back();
  await expect.poll(() => screen.visit).toBeNull();
  history.back();
  await expect.poll(() => location.hash).toBe('#outside');
  // Over the list that is passed in between.
  history.go(2);
  await expect.poll(() => screen.visit).toEqual(tea);
});
