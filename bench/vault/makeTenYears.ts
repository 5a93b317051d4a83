import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { mailboxPath } from '../../host/core/mail/mailboxFile';
import { addDays, todayIso } from '../../src/shared/dates/days';
import { largeMailbox } from '../../tests/support/smallMailbox';
import { writeMeetings } from '../meetingList';
import { makeVault } from './makeVault';

const noteCount = 3000;
const taskCount = 1500;
const eventCount = 600;
const meetingCount = 400;
const messageCount = 5000;
const days = 3650;
const cardCount = 200;

const taskFolders = ['Home', 'Work', 'Garden'];

/** Fills an empty folder with what somebody has after ten years: notes, a diary, tasks, events, meetings, mail and the rest. */
export function makeTenYears(folder: string): void {
  const write = (path: string, text: string) => {
    mkdirSync(dirname(join(folder, path)), { recursive: true });
    writeFileSync(join(folder, path), text);
  };
  const today = todayIso();
  makeVault(folder, noteCount);
  writeMeetings(folder, meetingCount);
  for (let index = 0; index < taskCount; index++) {
    const status = ['todo', 'todo', 'doing', 'done'][index % 4];
    const priority = ['low', 'normal', 'high'][index % 3];
    const due = addDays(today, (index % 120) - 60);
    const properties = `type: task\nid: TASK-${index}\nstatus: ${status}\npriority: ${priority}\ndue: ${due}`;
    write(`tasks/${taskFolders[index % 3]}/Task ${index}.md`, `---\n${properties}\n---\n# Task ${index}\n`);
  }
  for (let index = 0; index < eventCount; index++) {
    const day = addDays(today, (index % 300) - 150);
    const hour = 10 + (index % 8);
    const properties = `title: Lunch ${index}\ncalendar: Friends\nstart: ${day}T${hour}:00\nend: ${day}T${hour + 1}:00`;
    write(`calendar/friends/event ${index}.md`, `---\n${properties}\nall_day: false\n---\n`);
  }
  for (let day = 0; day < days; day++) write(`daily/${addDays(today, -day)}.md`, `It rained for ${day % 13} hours.\n`);
  write(mailboxPath, JSON.stringify(largeMailbox(messageCount)));
  write('Tasks.base', 'views:\n  - type: table\n    order: [file.name, note.status, note.due, file.folder]\n');
  write('Days.csv', Array.from({ length: days }, (_, day) => `${day},${day % 13},dry,some words\n`).join(''));
  const nodes = Array.from({ length: cardCount }, (_, index) => {
    const place = { x: (index % 10) * 300, y: Math.floor(index / 10) * 200, width: 260, height: 160 };
    return { id: `n${index}`, type: 'text', text: `## Card ${index}\nA line of **text** on it.`, ...place };
  });
  const edges = nodes.slice(1).map(({ id }, index) => ({ id: `e${index}`, fromNode: `n${index}`, toNode: id }));
  write('Ideas.canvas', JSON.stringify({ nodes, edges }));
}
