/*
 * Checks the pure text helpers of mail with tables of inputs and exact results: error codes, view
 * keys, names, dates, snooze times, links and unsubscribe targets. Only the link test draws into
 * the DOM; the others compare returned values.
 */
import { render } from 'preact';
import { expect, test } from 'vitest';
import '../../tests/support/pageHost';
import { mailInitials } from '../shared/text/personNames';
import { shortenFileName, shortenMiddle } from '../shared/text/shortenMiddle';
import { mailAvatarHue } from '../shared/text/textHues';
import { linkifyMailText } from './body/MailPlainText';
import { mailtoAddress } from './body/mailLinks';
import { formatMailDate } from './mailDates';
import { parseMailError } from './mailErrors';
import { snoozePresets } from './operations/snoozePresets';
import { participantsLabel } from './people';
import { unsubscribeTarget } from './reader/unsubscribe';
import { chipViewKey, mailViewTitle, parseChipView, splitMailViewAccount } from './viewKeys';

/**
 * Text without an offset is read as local time, the same clock by which days are compared and
 * snooze hours are built.
 */
const at = (text: string) => new Date(text).getTime();

// A digit in the code or a missing space after the colon means no code, and the whole text stays
// the message. A message may span lines.
test.each([
  ['mail_no_such: one\ntwo', 'mail_no_such', 'one\ntwo'],
  ['mail_e2: x', null, 'mail_e2: x'],
  ['mail_io:x', null, 'mail_io:x'],
])('the failure %j', (text, code, message) => expect(parseMailError(new Error(text))).toEqual({ code, message }));

test('view keys', () => {
  expect(splitMailViewAccount('inbox@acc_1@acc_7')).toEqual({ view: 'inbox@acc_1', account: 'acc_7' });
  expect(chipViewKey('inbox', 'unread')).toBe('search:in%3Ainbox%20is%3Aunread');
  expect(parseChipView(chipViewKey('sent', 'attachments'), null)).toEqual({ base: 'sent', chip: 'attachments' });
  const gone = chipViewKey('mailbox:9', 'unread');
  expect(parseChipView(gone, null)).toEqual({ base: gone, chip: 'all' });
  // A lone "%" is no valid escape and must be shown as it is. "constructor" is inherited by plain
  // objects, so a bare property lookup would find it.
  expect(['search:100%', 'constructor'].map(mailViewTitle)).toEqual(['Results for “100%”', 'Email']);
});

test('people', () => {
  const names = ['Anne-Marie van der Berg', '  ', '🌻 🌱', '🌻 ida'];
  // Words without letters are skipped; a name with none left takes its initial from the address.
  expect(names.map((name) => mailInitials({ name, addr: 'z@b.example' }))).toEqual(['AB', 'Z', 'Z', 'I']);
  expect(['', 'ABC'].map(mailAvatarHue)).toEqual([61, 251]);
  const participants = [{ addr: 'Me@a' }, { name: 'Ida Berg', addr: 'b' }, { name: 'Ida Lind', addr: 'c' }];
  // The own address matches in any case. Several people go by first name, a single one by the full
  // name.
  expect(participantsLabel({ participants }, new Set(['me@a']))).toBe('me, Ida');
  expect(participantsLabel({ participants: participants.slice(2) }, new Set())).toBe('Ida Lind');
});

test('long names lose their middle', () => {
  expect(shortenFileName('quarterly-financial-report-2024-final-version.pdf')).toBe('quarterly-financi…al-version.pdf');
  // The limit includes the ellipsis: 6 + 1 + 4 = 11. An extension too long for its share is cut
  // too.
  expect(shortenFileName('abcdefghij.extension', 11)).toBe('abcdef…sion');
  // A program that looks like "invoiceexe.pdf".
  expect(shortenFileName('invoice\u202efdp.exe')).toBe('invoicefdp.exe');
  expect(shortenMiddle('abcdefghij', 6)).toBe('abc…ij');
});

test('dates of this year, of another, and of none', () => {
  // 1e20 lies beyond what a Date can hold. Its year is NaN, which equals no year, so it reaches
  // the formatter for other years and must come out empty.
  const times = [at('2024-01-03T10:00'), at('2023-01-03T10:00'), 1e20];
  expect(times.map((time) => formatMailDate(time, at('2024-06-01T10:00')))).toEqual(['Wed 3 Jan', '3 Jan 2023', '']);
});

// The first time is three hours on, rounded up to a full hour: 22:30 gives 02:00. On a Saturday or
// a Monday, that weekday's preset means the one a week later.
test.each([
  ['2026-03-07T22:30', ['2026-03-08T02:00', '2026-03-08T08:00', '2026-03-14T08:00', '2026-03-09T08:00']],
  ['2026-06-01T10:00', ['2026-06-01T13:00', '2026-06-02T08:00', '2026-06-06T08:00', '2026-06-08T08:00']],
])('snoozing at %s', (now, times) => expect(snoozePresets(at(now)).map(({ until }) => until)).toEqual(times.map(at)));

// Closing punctuation stays outside the link. The very long run of letters would stall a pattern
// that backtracks from each position.
test.each([
  ['see (https://a.example/b).', ['https://a.example/b']],
  ['to <ida@post.example>, or not@this', ['mailto:ida@post.example']],
  [`${'A'.repeat(300_000)} javascript:x()`, []],
])('links in plain text %#', (text, targets) => {
  const place = document.createElement('div');
  render(linkifyMailText(text), place);
  expect(place.textContent).toBe(text);
  expect(Array.from(place.querySelectorAll('a'), (link) => link.getAttribute('href'))).toEqual(targets);
});

test('unsubscribing prefers https, then mail, and never plain http', () => {
  // The second entry wins despite its capitals and the spaces around it, and keeps its spelling.
  expect(unsubscribeTarget('<mailto:a@b>, < HTTPS://b/c >')).toBe('HTTPS://b/c');
  expect(mailtoAddress(unsubscribeTarget('<http://b/c>, <mailto:a%2Bx@b?subject=off>') ?? '')).toBe('a+x@b');
});
