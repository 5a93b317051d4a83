import type { ReadonlySignal } from '@preact/signals';
import { useLayoutEffect, useMemo, useRef, useState } from 'preact/hooks';
import type { TranscriptTiming } from '../../bridge/records/voice';
import { liveTranscript } from '../engine/voiceState';
import { SelectionActions } from './SelectionActions';
import type { SpeakerTurn } from './speakerTurns';
import { TranscriptSearch } from './TranscriptSearch';
import { TranscriptTurns } from './TranscriptTurns';
import { useWordFollow } from './useWordFollow';

interface LiveLinesProps {
  readonly blocks: readonly SpeakerTurn[];
  readonly live: boolean;
}

/** What the engine has heard since it last wrote the turns; where there is nothing at all, a hint. */
function LiveLines({ blocks, live }: LiveLinesProps) {
  const partial = live && liveTranscript.value?.what === 'meeting' ? liveTranscript.value : null;
  const committed = partial?.committed.trim();
  const [lines, setLines] = useState<readonly string[]>([]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: new turns hold what the lines said
  useLayoutEffect(() => setLines([]), [blocks]);
  useLayoutEffect(() => {
    if (committed) setLines((before) => (before.at(-1) === committed ? before : [...before, committed]));
  }, [committed]);

  if (blocks.length === 0 && lines.length === 0 && !partial)
    return (
      <p class="orvu-hint">{live ? 'Listening… the transcript appears as people speak.' : 'No transcript yet.'}</p>
    );
  return (
    <>
      {lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: lines are only added
        <p key={index} class="orvu-voice-live">
          {line}
        </p>
      ))}
      {partial?.tentative && <p class="orvu-voice-live orvu-voice-partial-tentative">{partial.tentative}</p>}
    </>
  );
}

interface TranscriptPaneProps {
  readonly path: string;
  readonly timing: TranscriptTiming | null;
  /** The turns of `timing`, or without one those of the note. */
  readonly blocks: readonly SpeakerTurn[];
  readonly time: ReadonlySignal<number>;
  /** Keeps its identity, or all turns are drawn again. */
  readonly onSeek: (seconds: number) => void;
  /** Whether the meeting is being recorded. */
  readonly live: boolean;
}

/** The transcript of a meeting: it follows the sound, and can be searched, quoted and marked. */
export function TranscriptPane({ path, timing, blocks, time, onSeek, live }: TranscriptPaneProps) {
  const pane = useRef<HTMLDivElement>(null);
  const [isSearching, setSearching] = useState(false);
  const follows = useWordFollow(pane, timing, time);
  const turns = useMemo(
    () => <TranscriptTurns path={path} timing={timing} blocks={blocks} onSeek={onSeek} />,
    [path, timing, blocks, onSeek],
  );
  const openSearch = (event: KeyboardEvent) => {
    if (!(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'f') return;
    event.preventDefault();
    setSearching(true);
  };
  const closeSearch = () => {
    setSearching(false);
    pane.current?.focus({ preventScroll: true });
  };
  return (
    <div
      ref={pane}
      class="orvu-voice-transcript"
      role="document"
      aria-label="Transcript"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: with the focus it takes the keys of the search and the player
      tabIndex={0}
      onKeyDown={openSearch}
    >
      {turns}
      <LiveLines blocks={blocks} live={live} />
      <SelectionActions pane={pane} path={path} />
      <div class="orvu-voice-floats">
        {timing && !follows.value && (
          <button
            type="button"
            class="orvu-voice-follow"
            onClick={() => {
              follows.value = true;
            }}
          >
            ↓ Return to playing
          </button>
        )}
        {isSearching && <TranscriptSearch pane={pane} blocks={blocks} onClose={closeSearch} />}
      </div>
    </div>
  );
}
