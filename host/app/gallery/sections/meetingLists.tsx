/*
 * Shows the ask input and, below it, the answer panel in three fixed states: answered with
 * citations, still waiting, and failed. The states are plain data built from one base object, and
 * the ask handler does nothing, so typing a question changes none of them.
 */
import { AskInput, AskPanel } from '../../../../src/voice/ask/AskSheet';
import { type AskState, defaultAskScope } from '../../../../src/voice/ask/ask';
import { StillScreen } from '../samples';
import type { GallerySection } from '../section';

const waiting: AskState = {
  question: 'What did we decide about the front page?',
  scope: defaultAskScope,
  answer: '',
  citations: [],
  done: false,
  error: null,
};

/**
 * The panel key is answer plus error, so that text must differ between states: the waiting one
 * gives "null", the failed one "Ask failed.". A second state with neither an answer nor an error
 * would repeat the key "null".
 */
const states: readonly AskState[] = [
  {
    ...waiting,
    answer: 'The opening hours come first, then twelve objects.\nBlue is only for the door that leads nowhere.',
    citations: [
      { path: 'meetings/Website relaunch call', t: 24 },
      { path: 'meetings/Label workshop', t: 3725 },
    ],
    done: true,
  },
  waiting,
  { ...waiting, done: true, error: 'Ask failed.' },
];

function Asking() {
  return (
    <>
      <AskInput placeholder="Ask about your meetings…" onAsk={() => {}} />
      {states.map((ask) => (
        <StillScreen key={ask.answer + ask.error} height={ask.answer ? 340 : 140}>
          <AskPanel ask={ask} />
        </StillScreen>
      ))}
    </>
  );
}

export const meetingListSections: readonly GallerySection[] = [{ title: 'Ask about meetings', Samples: Asking }];
