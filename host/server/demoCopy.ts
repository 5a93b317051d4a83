import { copyFileSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** The day on which the demo vault plays, as written in it. */
const writtenFor = Date.UTC(2026, 9, 14);
const day = 86_400_000;
const writtenDay = /(?<!\d|\d-)\d{4}-\d{2}-\d{2}(?!\d|-\d)/g;

/** What has no weekdays of its own: there, the day on which the vault plays becomes exactly today. */
const exactFolders = ['tasks', join('.orvu', 'activity')];

/**
 * Copies the demo vault into a private folder and moves its days by whole weeks, so that it plays around today and
 * weekdays stay what they are. Tasks move by days: some are always due today. Answers the folder.
 */
export function copyDemoVault(vault: string, now = new Date()): string {
  const target = mkdtempSync(join(tmpdir(), 'orvu-demo-'));
  const shift = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate()) - writtenFor;
  const shifts = new Map(exactFolders.map((folder) => [join(vault, folder), shift]));
  copyFolder(vault, target, Math.round(shift / day / 7) * 7 * day, shifts);
  return target;
}

/** `shifts` has those of folders that are moved in another way. */
function copyFolder(from: string, to: string, shift: number, shifts: ReadonlyMap<string, number>): void {
  mkdirSync(to, { recursive: true });
  for (const entry of readdirSync(from, { withFileTypes: true })) {
    const source = join(from, entry.name);
    const target = join(to, moveDays(entry.name, shift));
    if (entry.isDirectory()) copyFolder(source, target, shifts.get(source) ?? shift, shifts);
    else copyFile(source, target, shift);
  }
}

function copyFile(source: string, target: string, shift: number): void {
  const text = textOf(readFileSync(source));
  if (text === null) copyFileSync(source, target);
  else writeFileSync(target, moveDays(text, shift));
}

/** Null for anything but UTF-8 text. */
function textOf(bytes: Uint8Array): string | null {
  if (bytes.includes(0)) return null;
  try {
    return new TextDecoder('utf-8', { fatal: true, ignoreBOM: true }).decode(bytes);
  } catch {
    return null;
  }
}

/** Moves each YYYY-MM-DD that is a day of the calendar. */
function moveDays(text: string, shift: number): string {
  return text.replace(writtenDay, (written) => {
    const time = Date.parse(written);
    const isDay = !Number.isNaN(time) && new Date(time).toISOString().startsWith(written);
    return isDay ? new Date(time + shift).toISOString().slice(0, 10) : written;
  });
}
