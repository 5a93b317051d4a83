/*
 * Takes questions about meetings and shows the current one with its answer. The input only hands
 * its text to the owner; what the panel shows comes from the shared currentAsk signal, which
 * askMeetings updates as text arrives and closeAsk sets to null. Sources lead to their place in a
 * recording, and an answer that finished without an error can be saved as a note.
 */
import { useState } from 'preact/hooks';
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { formatClock } from '../../shared/dates/clockTexts';
import { Icon } from '../../shared/icons/Icon';
import { useInnerBack } from '../../shared/innerBack';
import { seekVoice } from '../meetingIndex/seekLinks';
import { type AskState, citationTitle, citedPath, closeAsk, currentAsk } from './ask';
import { saveAnswerAsNote } from './saveAnswerAsNote';

interface AskInputProps {
  readonly placeholder: string;
  readonly onAsk: (text: string) => void;
}

/** The field for a question. It empties itself when it has handed one over. */
export function AskInput({ placeholder, onAsk }: AskInputProps) {
  const [text, setText] = useState('');
  const isBlank = text.trim() === '';
  const submit = (event: Event) => {
    // Otherwise the browser would submit the form itself and load a page.
    event.preventDefault();
    if (isBlank) return;
    // Hands over the text as typed, with any spaces around it; trimming here only decides whether
    // it is blank.
    onAsk(text);
    setText('');
  };
  return (
    <form class="orvu-voice-ask" onSubmit={submit}>
      <Icon name="sparkles" />
      <input
        type="text"
        class="orvu-voice-ask-input"
        enterKeyHint="send"
        aria-label={placeholder}
        placeholder={placeholder}
        value={text}
        onInput={(event) => setText(event.currentTarget.value)}
      />
      <button type="submit" class="orvu-btn mod-icon mod-ghost mod-sm" aria-label="Ask" disabled={isBlank}>
        <Icon name="corner-down-left" size={14} />
      </button>
    </form>
  );
}

function Answer({ answer, done, error }: AskState) {
  // An error comes first, so it replaces whatever part of the answer had already arrived.
  if (error !== null) return <p class="orvu-voice-ask-line is-failed">{error}</p>;
  // Shown only until the first text comes. An answer that is done but empty passes this line and
  // gives an empty paragraph.
  if (answer === '' && !done) return <p class="orvu-voice-ask-line">Reading your meetings…</p>;
  return (
    <p class="orvu-voice-ask-answer" dir="auto">
      {answer}
    </p>
  );
}

/** A question with what there is of its answer. */
export function AskPanel({ ask }: { readonly ask: AskState }) {
  useInnerBack(closeAsk);
  return (
    <div class="orvu-side-sheet orvu-voice-ask-sheet" role="dialog" aria-label="Ask about your meetings">
      <header>
        <h3 dir="auto">{ask.question}</h3>
        <IconButton icon="x" label="Close" onClick={closeAsk} />
      </header>
      <div class="orvu-scroll">
        <div aria-live="polite" aria-busy={!ask.done}>
          <Answer {...ask} />
        </div>
        {ask.citations.length > 0 && (
          <ul class="orvu-voice-ask-sources">
            {ask.citations.map(({ path, t }) => (
              <li key={`${t} ${path}`}>
                <button type="button" class="orvu-link-btn" onClick={() => seekVoice(citedPath(path), t)}>
                  {`${citationTitle(path)} @ ${formatClock(t)}`}
                </button>
              </li>
            ))}
          </ul>
        )}
      </div>
      {ask.done && ask.error === null && (
        <footer>
          <TextButton label="Save as note" icon="file-plus" onClick={() => saveAnswerAsNote(ask)} />
        </footer>
      )}
    </div>
  );
}

/** Drawn by every screen that can ask, so that an answer stays while its sources are opened. */
export function AskSheet() {
  // Reading the value while rendering subscribes this component, so each change of the answer
  // draws it again. Null draws nothing.
  return currentAsk.value && <AskPanel ask={currentAsk.value} />;
}
