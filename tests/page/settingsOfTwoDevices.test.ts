import '../support/fakeTimers';
import { beforeAll, expect, test, vi } from 'vitest';
import { host } from '../support/pageHost';
import { PeerPage, pass } from '../support/peerPages';
import type { PeerInsides } from '../support/peerScript';
import { SeededRandom } from '../support/seededRandom';

let phone: PeerPage;
let computer: PeerPage;

/** One thing that can be set, with some values. */
interface Setting {
  readonly values: readonly [unknown, ...unknown[]];
  readonly set: (page: PeerInsides, value: never) => void;
  readonly get: (page: PeerInsides) => unknown;
}

const notes = ['F/a.md', 'F/b.md', 'F/c.md'];

const settings: readonly Setting[] = [
  ...notes.flatMap((path): Setting[] => [
    {
      values: ['leaf', 'star', 'moon', undefined],
      set: ({ layout }, icon) => layout.setIcon(path, icon),
      get: ({ layout }) => layout.iconOf(path),
    },
    {
      values: ['x.png', 'y.png'],
      set: ({ layout }, picture) => layout.storeCover(path, { path: picture, y: 50 }),
      get: ({ layout }) => layout.coverOf(path)?.path,
    },
    {
      values: [true, false],
      set: ({ layout }, on) => (on ? layout.pinPath('F', path) : layout.unpinPath('F', path)),
      get: ({ layout }) => layout.pinnedOf('F').includes(path),
    },
    {
      values: ['expanded', 'collapsed'],
      set: ({ preferences, patchPreferences }, fold) =>
        patchPreferences({ propertiesFolds: { ...preferences.peek().propertiesFolds, [path]: fold } }),
      get: ({ preferences }) => preferences.peek().propertiesFolds[path],
    },
    {
      values: [true, false],
      set({ userState, patchUserState }, isHidden) {
        const { calendar } = userState();
        const others = calendar.hidden.filter((name) => name !== path);
        patchUserState({ calendar: { ...calendar, hidden: isHidden ? [...others, path] : others } });
      },
      get: ({ userState }) => userState().calendar.hidden.includes(path),
    },
  ]),
  {
    values: [1, 2, 3],
    set: ({ patchPreferences }, accentHue) => patchPreferences({ accentHue }),
    get: ({ preferences }) => preferences.peek().accentHue,
  },
  {
    values: ['x', 'y'],
    set: ({ patchPreferences }, taskFolder) => patchPreferences({ taskFolder }),
    get: ({ preferences }) => preferences.peek().taskFolder,
  },
  {
    values: [50, 100, 250],
    set: ({ userState, patchUserState }, limit) => patchUserState({ recents: { ...userState().recents, limit } }),
    get: ({ userState }) => userState().recents.limit,
  },
];

vi.setConfig({ testTimeout: 240_000 });

beforeAll(async () => {
  for (const path of notes) host.files.write(path, 'text');
  [phone, computer] = await Promise.all([PeerPage.load('first'), PeerPage.load('first')]);
  for (const page of [phone, computer]) {
    page.gathered = new Map();
    page.start();
  }
  await pass(1000);
}, 240_000);

/** Whatever was refused has been tried again by then. */
async function letAllBeSaved(): Promise<void> {
  for (const page of [phone, computer]) page.failing.clear();
  await pass(61_000);
}

const runs = Number(import.meta.env.VITE_RUNS ?? 4);

test.each(Array.from({ length: runs }, (_, run) => run + 1))(
  'on a host that tells late and refuses now and then, each device keeps what the other set last (%i)',
  async (seed) => {
    const random = new SeededRandom(seed);
    const last = new Map<Setting, unknown>();
    for (let round = 0; round < 4; round++) {
      // Whose turn it is with each setting: the same thing set by both at once has no last one.
      const turns = settings.map((setting) => {
        const { insides } = random.pick([phone, computer]);
        return { ...setting, setting, insides, before: setting.get(insides) };
      });
      for (let step = 0; step < 20; step++) {
        const { setting, insides, before, values, get, set } = random.pick(turns as [(typeof turns)[0]]);
        const value = random.pick(values);
        // Nobody sets what the screen shows already, even where it is late; and a change that is taken back is none.
        if (value === before || value === get(insides)) continue;
        set(insides, value as never);
        last.set(setting, value);
        await pass(random.below(600));
        const page = random.pick([phone, computer]);
        random.pick([
          () => page.comeToFront(),
          () => page.failing.add(random.pick(['write', 'readText', 'exists'])),
          () => page.failing.clear(),
        ])();
      }
      await letAllBeSaved();
    }
    for (const page of [phone, computer]) page.comeToFront();
    for (const { insides } of [phone, computer]) {
      expect([...last.keys()].map((setting) => setting.get(insides))).toEqual([...last.values()]);
    }
  },
);

test('what a layout says of notes that are still to come stays', async () => {
  computer.insides.layout.setIcon('F/new.md', 'leaf');
  await letAllBeSaved();
  phone.comeToFront();
  phone.insides.layout.setIcon('F/a.md', 'star');
  await letAllBeSaved();
  expect(JSON.parse(host.files.read('.orvu/explorer.json')).icons).toMatchObject({
    'F/new.md': 'leaf',
    'F/a.md': 'star',
  });
  host.files.write('F/new.md', 'text');
  await pass(100);
  host.files.remove('F/new.md');
  await pass(100);
  phone.comeToFront();
  phone.insides.layout.setIcon('F/a.md', 'moon');
  await letAllBeSaved();
  expect(JSON.parse(host.files.read('.orvu/explorer.json')).icons).not.toHaveProperty('F/new.md');
});
