/*
 * Sends values through `pushMembers` as the host would and compares what the subscribers hear. The
 * listeners are added once and stay for all rows, each noting its hub's name in the shared list
 * `heard`. Since the whole list is compared, a delivery to a wrong hub fails a row too.
 */
import { expect, test } from 'vitest';
import { subscribeLiveEvents } from './liveEvents';
import * as hubs from './pushHubs';

const heard: [hub: string, value: unknown][] = [];
const hear = (hub: string) => (value: unknown) => heard.push([hub, value]);

subscribeLiveEvents(hear('live'));
hubs.subscribeMailEvents(hear('mail'));
hubs.subscribeMailExit(hear('mail exit'));
hubs.subscribeMailReveal(hear('mail reveal'));
hubs.subscribeVoiceEvents(hear('voice'));
hubs.subscribeSelectionRequests(hear('selection'));
hubs.subscribeDictation(hear('dictation'));
hubs.subscribeVoiceStatus(hear('voice status'));
hubs.subscribeBackupChanged(hear('backup'));
hubs.subscribeBackupRestored(hear('restored'));
hubs.subscribeBackupNotice(hear('notice'));
hubs.subscribeCalendarSyncReports(hear('calendar'));

/**
 * "AAE=" is base64 for the bytes 0 and 1, which the listener gets decoded; `self` and `peers`
 * don't reach it.
 */
const joined = { type: 'joined', self: 'yes', peers: '2', room: 'r', data: 'AAE=' };
const final = { t: 'final', what: 'dictation', text: 'hello' };
const dictated = { kind: 'final', text: 'hello', committed: '', tentative: '' };
const asked = { t: 'selection-request', req: 'r1' };

// Order counts: the general voice hub hears an event before the narrower one. `{ code: null }`
// passes because only the key is asked for, while the text "null" parses to null and is dropped. A
// backup notice is never parsed, so text that looks like JSON arrives unchanged.
test.each<[keyof typeof hubs.pushMembers, unknown, [string, unknown][]]>([
  ['liveEvent', joined, [['live', { type: 'joined', state: undefined, room: 'r', data: new Uint8Array([0, 1]) }]]],
  ['liveEvent', null, []],
  ['mailEvent', '{"t":"sent"}', [['mail', { t: 'sent' }]]],
  ['mailEvent', { t: 1 }, []],
  ['mailExit', { code: null }, [['mail exit', { code: null }]]],
  ['mailExit', {}, []],
  ['mailReveal', { thread: 't_1' }, [['mail reveal', { thread: 't_1' }]]],
  ['voiceEvent', final, [['voice', final]]],
  [
    'voiceEvent',
    { ...final, target: 'orvu' },
    [
      ['voice', { ...final, target: 'orvu' }],
      ['dictation', dictated],
    ],
  ],
  [
    'voiceEvent',
    asked,
    [
      ['voice', asked],
      ['selection', { req: 'r1' }],
    ],
  ],
  ['voiceStatus', { error: null }, []],
  ['backupChanged', undefined, [['backup', undefined]]],
  ['backupRestored', 'null', []],
  ['backupNotice', '{"not": "JSON"}', [['notice', '{"not": "JSON"}']]],
  ['backupNotice', '', []],
  ['backupNotice', 7, []],
  ['calendarSyncReport', { pulled: 1 }, []],
  ['calendarSyncReport', '{"at":1}', [['calendar', { at: 1 }]]],
])('the push %s of %o', (member, value, expected) => {
  // Emptied in place, because the listeners hold on to this very array.
  heard.length = 0;
  hubs.pushMembers[member](value);
  expect(heard).toEqual(expected);
});

test('a push that is no JSON fails towards the host', () => {
  // Parsing comes before the test of the value, so its error reaches the caller and no hub
  // delivers.
  expect(() => hubs.pushMembers.mailEvent('{"t":')).toThrow(SyntaxError);
});
