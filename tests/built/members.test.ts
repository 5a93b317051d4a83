import { afterAll, beforeAll, expect, test } from 'vitest';
import type { orvuContent } from '../../src/shell/orvuContent';
import { type BuiltPage, callMember, openBuiltPage } from './builtPage';

let built: BuiltPage;
beforeAll(async () => {
  built = await openBuiltPage();
});
afterAll(() => built?.close());

test('every surface mounts without an error', async () => {
  for (const screen of built.screens.flat()) {
    await built.show(screen);
    expect(await built.frame.innerText('#surface'), screen.path).not.toContain('did not load');
    expect(built.errors, screen.path).toEqual([]);
  }
});

const note = 'Start here.md';
const json = (pattern: RegExp) => expect.stringMatching(pattern);

/** The arguments of each member, and its answer where it has one. */
const calls: Record<Exclude<keyof typeof orvuContent, 'init'>, readonly [readonly unknown[], unknown?]> = {
  mount: [[{ path: note, surface: 'markdown', editable: true }]],
  setEditable: [[true]],
  viewState: [[], json(/^\{/)],
  revealHeading: [['no-such-heading'], false],
  command: [['bold'], true],
  insertFile: [['attachments/tenancy-agreement.pdf', false], true],
  flush: [[], json(/"status":"(saved|clean)"/)],
  resume: [[]],
  renderDiagrams: [[['flowchart LR\n  a --> b']]],
  applyWatchEvents: [[[{ path: note, kind: 'modify' }]]],
  setDeviceOverrides: [[{ hideAssets: true }]],
  explorerSnapshot: [[], json(/Start here/)],
  taskScopes: [[], json(/"target":"today"/)],
  setPageStyle: [[note, null]],
  pageStyle: [[note], 'null'],
  setCover: [[note, null]],
  setCalendarSources: [[{ tasks: false }]],
  setCalendarHidden: [[['Work']]],
  createCalendarFolder: [['Choir'], json(/choir$/)],
  dismissOverlay: [[]],
  liveEvent: [[{ type: 'status', state: 'off' }]],
  mailEvent: [[{ t: 'changed' }]],
  mailExit: [[{ code: 0 }]],
  mailReveal: [[{}]],
  voiceEvent: [[{ t: 'unknown' }]],
  voiceStatus: [[{ status: 'ready' }]],
  backupChanged: [[]],
  backupRestored: [[{ prefs: 1 }]],
  backupNotice: [['Backed up']],
  calendarSyncReport: [[{ at: 0 }]],
};

test('every member of orvuContent answers', async () => {
  await expect(callMember(built.frame, 'init', {})).rejects.toThrow('already initialised');
  for (const [name, [args, answer]] of Object.entries(calls)) {
    const given = await callMember(built.frame, name, ...args);
    if (answer !== undefined) expect(given, name).toEqual(answer);
  }
  expect(built.errors).toEqual([]);
});
