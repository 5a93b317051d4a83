/*
 * Records a key combination from presses on a focused button. A click starts an attempt, key
 * presses add to it, and the release of the last key ends it: the combination then goes to
 * `onPick`, or its problem is shown. Leaving the button drops the attempt.
 */
import { useLayoutEffect, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { voiceControl } from '../engine/voiceRequest';
import { chordKeyName, chordProblem, chordText } from './chords';

interface ChordPickerProps {
  readonly value: string;
  readonly label: string;
  readonly onPick: (chord: string) => void;
}

/**
 * Key events change this object in place, and the text set beside it brings the new render. A new
 * object or null marks a start or an end, which is what the effect below watches.
 */
interface Attempt {
  /** Names by physical key: with Shift released first, a key comes up under another name than it went down. */
  readonly held: Map<string, string>;
  /** The latest of the largest combinations held. */
  shown: ReadonlySet<string>;
}

/** A button that, once pressed, takes the next key combination. */
export function ChordPicker({ value, label, onPick }: ChordPickerProps) {
  const [attempt, setAttempt] = useState<Attempt | null>(null);
  const [shownText, setShownText] = useState('');
  const [problem, setProblem] = useState<string | null>(null);

  // The engine's shortcuts rest during an attempt, so that the keys pressed here don't set them
  // off. The cleanup wakes them however the attempt ends, also when the button goes away.
  useLayoutEffect(() => {
    if (!attempt) return undefined;
    voiceControl({ t: 'hotkeys-pause', paused: true });
    return () => voiceControl({ t: 'hotkeys-pause', paused: false });
  }, [attempt]);

  const toggle = ({ currentTarget }: { readonly currentTarget: HTMLElement }) => {
    // Safari gives a tapped button no focus.
    currentTarget.focus();
    setShownText('');
    setProblem(null);
    setAttempt(attempt ? null : { held: new Map(), shown: new Set() });
  };
  const press = (event: KeyboardEvent) => {
    if (!attempt) return;
    event.preventDefault();
    event.stopPropagation();
    const name = chordKeyName(event);
    // Escape calls the attempt off only when it is pressed first. With another key already held it
    // becomes part of the combination.
    if (name === 'Escape' && attempt.held.size === 0) setAttempt(null);
    else if (name !== null) {
      // A key that repeats while held writes the same entry again, and two keys with the same name
      // count once.
      const held = new Set(attempt.held.set(event.code || name, name).values());
      // Equal size replaces too: if Shift is let go from Ctrl+Shift and K pressed, Ctrl+K is kept.
      // Releases never shrink it.
      if (held.size >= attempt.shown.size) attempt.shown = held;
      setShownText(chordText(attempt.shown));
    }
  };
  const release = (event: KeyboardEvent) => {
    if (!attempt) return;
    event.preventDefault();
    attempt.held.delete(event.code || (chordKeyName(event) ?? ''));
    if (attempt.held.size > 0) return;
    const chord = chordText(attempt.shown);
    const found = chordProblem(chord);
    setProblem(found);
    setAttempt(null);
    if (found === null) onPick(chord);
  };

  return (
    <>
      <button
        type="button"
        class={classNames('orvu-voice-chord', attempt && 'is-recording')}
        aria-label={label}
        onClick={toggle}
        onBlur={() => setAttempt(null)}
        onKeyDown={press}
        onKeyUp={release}
      >
        {attempt ? shownText || 'Press keys…' : value}
      </button>
      {problem && (
        <span class="orvu-voice-key-bad" role="alert">
          {problem}
        </span>
      )}
    </>
  );
}
