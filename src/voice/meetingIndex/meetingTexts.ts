import { effect, type ReadonlySignal, signal } from '@preact/signals';
import { useLayoutEffect } from 'preact/hooks';
import { noteMetaBatch } from '../../bridge/indexLookups';
import { vaultStore } from '../../bridge/vaultStore';
import { askIndex } from '../../state/vault/askIndex';
import { sectionBody } from '../note/sections';
import { meetings } from './meetings';

/** What the pages need of a meeting's text. */
export interface MeetingFindings {
  /** The names over the turns of its transcript. */
  readonly speakers: ReadonlySet<string>;
  /** The targets of the links among its action items. */
  readonly actionLinks: readonly string[];
}

/** The page answers taps in between. */
const sliceMs = 12;

const speakerPattern = /^\*\*(.+?)\*\* · /gm;
const wikilinkTargetPattern = /\[\[([^\]|#]+)(?:[#|][^\]]*)?\]\]/g;

const kept = new Map<string, { readonly hash: string; readonly findings: MeetingFindings }>();
const found = signal<ReadonlyMap<string, MeetingFindings>>(new Map());

/** By path. It fills while a page that uses `useMeetingTexts` is open. */
export const meetingFindings: ReadonlySignal<ReadonlyMap<string, MeetingFindings>> = found;

function findingsIn(text: string): MeetingFindings {
  const names = (pattern: RegExp, where: string) => Array.from(where.matchAll(pattern), ([, name = '']) => name.trim());
  return {
    speakers: new Set(names(speakerPattern, text)),
    actionLinks: names(wikilinkTargetPattern, sectionBody(text, 'Action items') ?? ''),
  };
}

function tell(): void {
  found.value = new Map(Array.from(kept, ([path, { findings }]) => [path, findings]));
}

/** Reads the texts that have changed since they were read last, a few at a time. Answers the function that ends it. */
function readChangedTexts(): () => void {
  const paths = meetings.value.map(({ path }) => path);
  const changed = askIndex(() => noteMetaBatch(paths), []).flatMap((meta) =>
    meta && kept.get(meta.path)?.hash !== meta.hash ? [meta] : [],
  );
  let timer = 0;
  const readSome = () => {
    for (const end = performance.now() + sliceMs; changed.length > 0 && performance.now() < end; ) {
      const { path, hash } = changed.shift() ?? { path: '', hash: '' };
      kept.set(path, { hash, findings: findingsIn(askIndex(() => vaultStore().readText(path), '')) });
    }
    tell();
    if (changed.length > 0) timer = window.setTimeout(readSome);
  };
  readSome();
  return () => clearTimeout(timer);
}

/** Keeps `meetingFindings` up to date while the component is there. */
export function useMeetingTexts(): void {
  useLayoutEffect(() => effect(readChangedTexts), []);
}
