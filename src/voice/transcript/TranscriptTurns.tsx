import type { TranscriptTiming } from '../../bridge/records/voice';
import { clockTime } from '../../shared/dates/clockTexts';
import { openMenu } from '../../shared/menu/menuState';
import { userHue } from '../../shared/text/textHues';
import { speakerMenu } from './renameSpeaker';
import type { SpeakerTurn } from './speakerTurns';
import { timeOfNode } from './wordTimes';

interface TurnsProps {
  readonly path: string;
  readonly timing: TranscriptTiming | null;
  readonly blocks: readonly SpeakerTurn[];
  readonly onSeek: (seconds: number) => void;
}

/** Turns are laid out and painted in runs of this many, and only the runs near the screen. */
const turnsInRun = 16;

/** A guess for a run that hasn't been laid out yet, in lines of a phone. */
const linesOf = (turns: readonly SpeakerTurn[]) => turns.reduce((sum, { text }) => sum + 2 + text.length / 40, 0);

function Turn({
  path,
  timing,
  blocks,
  onSeek,
  turn,
  index,
}: TurnsProps & { readonly turn: SpeakerTurn; readonly index: number }) {
  const { speaker, s, first, last } = turn;
  const seekToWord = ({ target }: MouseEvent) => {
    const seconds = timing && target instanceof Node ? timeOfNode(target) : null;
    if (seconds !== null && getSelection()?.isCollapsed !== false) onSeek(seconds);
  };
  const words = timing?.words.slice(first, last).flatMap((word, offset) => [
    ...(offset > 0 ? [' '] : []),
    // biome-ignore lint/suspicious/noArrayIndexKey: two words can begin at the same time
    <span key={offset} data-w={first + offset} data-s={word.s}>
      {word.w}
    </span>,
  ]);
  return (
    <div class="orvu-voice-block" data-block={index} style={{ '--orvu-voice-h': userHue(speaker) }}>
      <span class="orvu-avatar orvu-voice-initial" aria-hidden="true">
        {[...speaker][0]?.toUpperCase()}
      </span>
      <button
        type="button"
        class="orvu-hit orvu-voice-speakername"
        onClick={(event) => openMenu(event.currentTarget, speakerMenu(path, speaker, blocks))}
      >
        {speaker}
      </button>
      <button type="button" class="orvu-hit orvu-voice-time" onClick={() => onSeek(s)}>
        {clockTime(s)}
      </button>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: keys reach the turn by the button with its time */}
      <p class="orvu-voice-text" data-s={words ? undefined : s} onClick={seekToWord}>
        {words ?? turn.text}
      </p>
    </div>
  );
}

/** Who said what. With a timing file every word is an element that knows its start. */
export function TranscriptTurns(props: TurnsProps) {
  const { blocks } = props;
  return Array.from({ length: Math.ceil(blocks.length / turnsInRun) }, (_, run) => {
    const first = run * turnsInRun;
    const turns = blocks.slice(first, first + turnsInRun);
    return (
      <div key={first} class="orvu-voice-turns" style={{ '--lines': Math.round(linesOf(turns)) }}>
        {turns.map((turn, offset) => (
          <Turn key={turn.s} {...props} turn={turn} index={first + offset} />
        ))}
      </div>
    );
  });
}
