/*
 * Shows a small toolbar over words selected in a transcript and turns them into a moment, a quote,
 * a task or copied text. `useSelectedWords` listens to the document and reduces the selection to
 * text, times and a position; `SelectionActions` places the bar from these and runs the clicked
 * entry of `actions`. Entries that change the meeting note do so through the `edit` function they
 * are given, which passes a text transform to `editMeetingText`. Clearing the selection afterwards
 * makes the listener drop the words, and the bar goes with them.
 */
import type { RefObject } from 'preact';
import { useEffect, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { noteNameOf } from '../../bridge/noteNames';
import { copyToClipboard } from '../../shared/copyToClipboard';
import { keepFocus } from '../../shared/focus';
import { fileStem } from '../../shared/pathParts';
import { clampNumber } from '../../shared/recordRules';
import { cutToBytes } from '../../shared/text/fileTitles';
import { insertMoment } from '../../shared/text/insertMoment';
import { toast, toastIfFails } from '../../shared/toast/toast';
import { preferences } from '../../state/settings/preferences';
import { createTaskNote } from '../../state/tasks/createTask';
import { wikilinkTo } from '../../state/vault/linkTargets';
import { editMeetingText } from '../note/editMeetingText';
import { addToMyNotes } from '../note/myNotes';
import { timeOfNode } from './wordTimes';

interface SelectedWords {
  /** The middle of their upper edge, in the pane. */
  readonly x: number;
  readonly y: number;
  readonly text: string;
  /** When the first and the last of them begin. */
  readonly s: number;
  readonly e: number;
}

type EditNote = (transform: (text: string) => string) => void;

const edgeGap = 8;
const maxTitleLength = 60;
/**
 * Counted in bytes, unlike the title limit above, which counts characters.
 */
const maxTaskNameBytes = 200;

/**
 * Spreading the string splits it by code points, so a cut never leaves half of a surrogate pair,
 * as `slice` on the string could.
 */
const firstCharacters = (text: string, count: number) => [...text].slice(0, count).join('');

/**
 * The keys serve as button labels, and their order here is the order in the bar.
 */
const actions: Readonly<Record<string, (words: SelectedWords, edit: EditNote, path: string) => void>> = {
  'Add moment': ({ text, s, e }, edit) => {
    // A text of 61 characters is cut to 57 plus the ellipsis; one of exactly 60 stays whole.
    const title = [...text].length > maxTitleLength ? `${firstCharacters(text, maxTitleLength - 3)}…` : text;
    edit((note) => {
      // `e` is when the last word begins, not when it ends, so a second is added: from 12 to 15
      // gives 4, and a single word gives 1 instead of 0.
      const marked = insertMoment(note, { t: s, d: e - s + 1, title });
      // An unchanged note means that the moment was not taken, so this fails instead of passing
      // for a success.
      if (marked === note) throw new Error("No moment was added: the properties of this note can't take one.");
      return marked;
    });
    toast('Moment added');
  },
  'Quote in notes': ({ text, s }, edit) => {
    edit((note) => addToMyNotes(note, `> ${text}`, s));
    toast('Quoted in My notes');
  },
  'Create task': ({ text, s }, edit, path) => {
    const task = createTaskNote(preferences.peek().taskFolder, cutToBytes(text, maxTaskNameBytes));
    // Without a task there is nothing to link to, so the note stays as it is and no success is
    // announced.
    if (task === null) return;
    edit((note) => addToMyNotes(note, `- ${wikilinkTo(task, path, fileStem(task))}`, s));
    toast(`Created ${noteNameOf(task)}`);
  },
  Copy: ({ text }) => void copyToClipboard(text),
};

/** An end of a selection may also lie in the blank between two words, or between two turns. */
function selectedWords(pane: HTMLElement, range: Range, text: string): SelectedWords {
  // A function, so the pane is searched only when an end of the range has no time of its own.
  const touched = () => [...pane.querySelectorAll('[data-s]')].filter((word) => range.intersectsNode(word));
  // Tries the node at the start, then the first timed word the range touches, then 0.
  const s = timeOfNode(range.startContainer) ?? timeOfNode(touched()[0] ?? null) ?? 0;
  const e = timeOfNode(range.endContainer) ?? timeOfNode(touched().at(-1) ?? null) ?? s;
  const box = range.getBoundingClientRect();
  const origin = pane.getBoundingClientRect();
  // Viewport coordinates become pane coordinates: a box at 300 that is 100 wide, in a pane at 200,
  // gives an x of 150. `Math.max` keeps the end from lying before the start.
  return { x: box.left + box.width / 2 - origin.left, y: box.top - origin.top, text, s, e: Math.max(s, e) };
}

/** What is selected in the pane, once the mouse has let go. A finger selects by handles, which send no pointer events. */
function useSelectedWords(pane: RefObject<HTMLElement | null>): SelectedWords | null {
  const [words, setWords] = useState<SelectedWords | null>(null);
  useEffect(() => {
    let isMouseDown = false;
    // A collapsed selection clears the words even while the mouse is down. One that is still being
    // dragged, or that reaches outside the pane, changes nothing, so earlier words stay.
    const read = () => {
      const selection = getSelection();
      if (!selection || selection.isCollapsed) return setWords(null);
      const range = selection.getRangeAt(0);
      if (isMouseDown || !pane.current?.contains(range.commonAncestorContainer)) return;
      const text = selection.toString().trim();
      if (text !== '') setWords(selectedWords(pane.current, range, text));
    };
    const onPointer = (event: PointerEvent) => {
      // Set before `read` runs, because on 'pointerup' it has to be false already or the finished
      // selection would be ignored. A cancelled pointer resets it as well.
      isMouseDown = event.type === 'pointerdown' && event.pointerType === 'mouse';
      if (event.type === 'pointerup') read();
    };
    const listening = new AbortController();
    document.addEventListener('selectionchange', read, { signal: listening.signal });
    for (const type of ['pointerdown', 'pointerup', 'pointercancel'] as const)
      document.addEventListener(type, onPointer, { signal: listening.signal });
    // One abort removes all four listeners.
    return () => listening.abort();
  }, [pane]);
  return words;
}

interface SelectionActionsProps {
  readonly pane: RefObject<HTMLElement | null>;
  readonly path: string;
}

/** The buttons above selected words of a transcript. */
export function SelectionActions({ pane, path }: SelectionActionsProps) {
  const words = useSelectedWords(pane);
  const bar = useRef<HTMLDivElement>(null);
  // Runs before the browser paints, so the bar doesn't flash in a wrong place. It has to be
  // rendered first, since its width is measured: a bar of 200 in a pane of 600 keeps its middle
  // between 108 and 492.
  useLayoutEffect(() => {
    if (!words || !bar.current || !pane.current) return;
    const half = bar.current.offsetWidth / 2 + edgeGap;
    bar.current.style.setProperty('--x', `${clampNumber(words.x, half, pane.current.clientWidth - half)}px`);
    bar.current.style.setProperty('--y', `${words.y}px`);
  }, [words, pane]);
  if (!words) return null;

  const run = (action: (typeof actions)[string]) => {
    toastIfFails(() => action(words, (transform) => editMeetingText(path, transform), path));
    getSelection()?.removeAllRanges();
  };
  return (
    <div ref={bar} class="orvu-voice-selection" role="toolbar" aria-label="Selection" onMouseDown={keepFocus}>
      {Object.entries(actions).map(([label, action]) => (
        <button key={label} type="button" onClick={() => run(action)}>
          {label}
        </button>
      ))}
    </div>
  );
}
