import { effect, type ReadonlySignal, signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import type { NoteMeta } from '../../bridge/records/vault';
import { vaultStore } from '../../bridge/vaultStore';
import { stripFragment, wikilinksIn } from '../../shared/text/linkText';
import { whenIdle } from '../../shared/whenIdle';
import { withFallback } from '../../shared/withFallback';
import { sectionBody } from '../note/sections';
import { meetingNotes } from './meetings';

/** What the pages need of a meeting's text. */
export interface MeetingFindings {
  /** The names over the turns of its transcript. */
  readonly speakers: ReadonlySet<string>;
  /** The targets of the links among its action items. */
  readonly actionLinks: readonly string[];
}

/** What was found is drawn no more often than this. */
const tellingMs = 200;

const speakerPattern = /^\*\*(.+?)\*\* · /gm;

const kept = new Map<string, { readonly hash: string; readonly findings: MeetingFindings }>();
const found = signal<ReadonlyMap<string, MeetingFindings>>(new Map());

/** What the texts of meetings hold, by path. It fills while a page that uses `useMeetingTexts` is open. */
export const meetingFindings: ReadonlySignal<ReadonlyMap<string, MeetingFindings>> = found;

const complete = signal(false);

/** Whether `meetingFindings` has all that the page wants: before, nobody can say that there is nothing. */
export const areMeetingsRead: ReadonlySignal<boolean> = complete;

function findingsIn(text: string): MeetingFindings {
  return {
    speakers: new Set(Array.from(text.matchAll(speakerPattern), ([, name = '']) => name.trim())),
    actionLinks: wikilinksIn(sectionBody(text, 'Action items') ?? '').map(stripFragment),
  };
}

function tell(): void {
  found.value = new Map(Array.from(kept, ([path, { findings }]) => [path, findings]));
}

/** Reads the texts that have changed since they were read last, the newest first, whenever the page is idle. */
function readChangedTexts(notes: readonly NoteMeta[]): () => void {
  const changed = notes.filter(({ path, hash }) => kept.get(path)?.hash !== hash);
  changed.sort((a, b) => a.mtime_ms - b.mtime_ms);
  complete.value = changed.length === 0;
  if (changed.length === 0) return () => {};
  let told = 0;
  const readSome = (deadline: IdleDeadline) => {
    do {
      const { path, hash } = changed.pop() ?? { path: '', hash: '' };
      kept.set(path, { hash, findings: findingsIn(withFallback(() => vaultStore().readText(path), '')) });
    } while (changed.length > 0 && deadline.timeRemaining() > 0);
    const isDone = changed.length === 0;
    if (isDone || performance.now() > told + tellingMs) {
      tell();
      told = performance.now();
    }
    complete.value = isDone;
    if (!isDone) cancel = whenIdle(readSome, { timeout: tellingMs });
  };
  let cancel = whenIdle(readSome, { timeout: tellingMs });
  return () => {
    cancel();
    tell();
  };
}

/** Keeps `meetingFindings` up to date while the component is there, for these notes of meetings. */
export function useMeetingTexts(notes: ReadonlySignal<readonly NoteMeta[]> = meetingNotes): void {
  useLayoutEffect(() => effect(() => readChangedTexts(notes.value)), [notes]);
}
