import { parseJson } from '../../../src/shared/parseJson';
import { meetingLinkValue } from '../../../src/shared/text/linkText';
import { notFound } from '../failures';
import type { HostContext } from '../hostContext';
import { isObject } from '../settingsFile';
import type { Vault } from '../vault';

/** The timing file with the other name; null when there is nothing to change in it, or it is broken. */
function renamedTiming(text: string, from: string, to: string): string | null {
  const timing = parseJson(text);
  if (!isObject(timing) || !Array.isArray(timing.words)) return null;
  const speakers = isObject(timing.speakers) ? timing.speakers : {};
  const words = timing.words.filter(isObject);
  const numbers = new Set(words.flatMap(({ spk }) => (typeof spk === 'number' ? spk : [])));
  const renamed = [...numbers].filter((number) => (speakers[number] ?? `Speaker ${number}`) === from);
  // Those who were not told apart need a number to have a name.
  const unnumbered = from === 'Speaker' ? words.filter(({ spk }) => typeof spk !== 'number') : [];
  const spk = Math.max(0, ...numbers) + 1;
  for (const word of unnumbered) Object.assign(word, { spk });
  if (unnumbered.length > 0) renamed.push(spk);
  if (renamed.length === 0) return null;
  const names = Object.fromEntries(renamed.map((number) => [number, to]));
  return JSON.stringify({ ...timing, speakers: { ...speakers, ...names } });
}

/** The note with the other name above that person's turns. Every other character stays. */
function renamedTranscript(text: string, from: string, to: string): string {
  const turn = `**${from}** · `;
  let isTranscript = false;
  const lines = text.split('\n').map((line) => {
    if (line.startsWith('## ')) isTranscript = line.slice(3).trim() === 'Transcript';
    return isTranscript && line.startsWith(turn) ? `**${to}** · ${line.slice(turn.length)}` : line;
  });
  return lines.join('\n');
}

/** Writes a text file anew, unless `edit` answers null or the same. Says whether it did. */
export function editFile(vault: Vault, path: string, edit: (text: string) => string | null): boolean {
  const hash = vault.hash(path);
  const text = vault.text(path);
  const next = edit(text) ?? text;
  if (next !== text) vault.write(path, next, hash);
  return next !== text;
}

/** Gives a speaker of one meeting another name, in the timing file and in the transcript. */
export function renameSpeaker({ vault, index }: HostContext, path: string, from: string, to: string): void {
  const meta = index.meta(path);
  if (!meta) throw notFound(path);
  const named = meta.frontmatter.timing;
  const timing = meetingLinkValue(named?.t === 'text' ? named.v : null);
  if (timing && /\.json$/i.test(timing) && vault.entry(timing))
    editFile(vault, timing, (text) => renamedTiming(text, from, to));
  editFile(vault, path, (text) => renamedTranscript(text, from, to));
}
