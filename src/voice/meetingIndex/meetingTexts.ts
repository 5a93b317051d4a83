import { effect, type ReadonlySignal, signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import { vaultStore } from '../../bridge/vaultStore';
import { stripFragment, wikilinksIn } from '../../shared/text/linkText';
import { withFallback } from '../../state/vault/withFallback';
import { sectionBody } from '../note/sections';
import { meetingNotes } from './meetings';

/** What the pages need of a meeting's text. */
export interface MeetingFindings {
  /** The names over the turns of its transcript. */
  readonly speakers: ReadonlySet<string>;
  /** The targets of the links among its action items. */
  readonly actionLinks: readonly string[];
}

/** The page answers taps in between. */
const sliceMs = 12;
/** What was found is drawn no more often than this. */
const tellingMs = 200;

const speakerPattern = /^\*\*(.+?)\*\* · /gm;

const kept = new Map<string, { readonly hash: string; readonly findings: MeetingFindings }>();
const found = signal<ReadonlyMap<string, MeetingFindings>>(new Map());

/** By path. It fills while a page that uses `useMeetingTexts` is open. */
export const meetingFindings: ReadonlySignal<ReadonlyMap<string, MeetingFindings>> = found;

const complete = signal(false);

/** Whether `meetingFindings` has all there is to find: before, nobody can say that there is nothing. */
export const areMeetingsRead: ReadonlySignal<boolean> = complete;

function findingsIn(text: string): MeetingFindings {
  return {
    speakers: new Set(Array.from(text.matchAll(speakerPattern), ([, name = '']) => name.trim())),
    actionLinks: wikilinksIn(sectionBody(text, 'Action items') ?? '').map(stripFragment),
  };
}

/** Reads the texts that have changed since they were read last, a few at a time and the newest first. */
function readChangedTexts(): () => void {
  const changed = meetingNotes.value.filter(({ path, hash }) => kept.get(path)?.hash !== hash);
  changed.sort((a, b) => a.mtime_ms - b.mtime_ms);
  let timer = 0;
  let told = 0;
  const readSome = () => {
    const start = performance.now();
    while (changed.length > 0 && performance.now() < start + sliceMs) {
      const { path, hash } = changed.pop() ?? { path: '', hash: '' };
      kept.set(path, { hash, findings: findingsIn(withFallback(() => vaultStore().readText(path), '')) });
    }
    const isDone = changed.length === 0;
    if (isDone || start > told + tellingMs) {
      found.value = new Map(Array.from(kept, ([path, { findings }]) => [path, findings]));
      told = performance.now();
    }
    if (isDone) complete.value = true;
    else timer = window.setTimeout(readSome);
  };
  complete.value = changed.length === 0;
  // The page is shown first, with what is known.
  if (changed.length > 0) timer = window.setTimeout(readSome);
  return () => clearTimeout(timer);
}

/** Keeps `meetingFindings` up to date while the component is there. */
export function useMeetingTexts(): void {
  useLayoutEffect(() => effect(readChangedTexts), []);
}
