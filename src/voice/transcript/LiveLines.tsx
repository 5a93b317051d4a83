import { useLayoutEffect, useState } from 'preact/hooks';
import { liveTranscript } from '../engine/voiceState';
import type { SpeakerTurn } from './speakerTurns';

interface LiveLinesProps {
  readonly blocks: readonly SpeakerTurn[];
  readonly live: boolean;
}

/** What the engine has heard since it last wrote the turns; where there is nothing at all, a hint. */
export function LiveLines({ blocks, live }: LiveLinesProps) {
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
