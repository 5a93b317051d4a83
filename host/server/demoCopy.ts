import { copyFileSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** The day on which the demo vault plays, as written in it. */
const writtenFor = Date.UTC(2026, 9, 14);
const day = 86_400_000;
const writtenDay = /(?<!\d|\d-)\d{4}-\d{2}-\d{2}(?!\d|-\d)/g;

/**
 * Copies the demo vault into a private folder and moves its days by whole weeks, so that it plays around today and
 * weekdays stay what they are. Answers the folder.
 */
export function copyDemoVault(vault: string, now = new Date()): string {
  const target = mkdtempSync(join(tmpdir(), 'orvu-demo-'));
  const today = Date.UTC(now.getFullYear(), now.getMonth(), now.getDate());
  copyFolder(vault, target, Math.round((today - writtenFor) / day / 7) * 7 * day);
  return target;
}

function copyFolder(from: string, to: string, shift: number): void {
  mkdirSync(to, { recursive: true });
  for (const entry of readdirSync(from, { withFileTypes: true })) {
    const source = join(from, entry.name);
    const target = join(to, moveDays(entry.name, shift));
    if (entry.isDirectory()) copyFolder(source, target, shift);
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
