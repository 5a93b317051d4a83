/*
 * Puts on the screen whatever question waits in the signals of `dialogState`, and carries the
 * person's answer back there. The host reads the three signals while it renders, so a change in
 * one of them draws it again. Each dialog gets a request and an `onAnswer`; calling that empties
 * the slot and settles the waiting promise, and with the slot empty the dialog disappears. Backing
 * out gives null for a text or a choice and false for a yes-or-no question.
 */
import { useEffect, useRef, useState } from 'preact/hooks';
import { TextButton } from '../controls/TextButton';
import { withoutKinds } from '../errorText';
import { isImeKey, takeEscape } from '../keyboard';
import { randomId } from '../randomId';
import { resultOrFailure } from '../resultOrFailure';
import { searchKey } from '../text/searchKey';
import { ChooserModal, type ListedChoice } from './ChooserModal';
import {
  answerChoice,
  answerConfirm,
  answerPrompt,
  type ChoiceRequest,
  type ConfirmRequest,
  type PromptRequest,
  pendingChoice,
  pendingConfirm,
  pendingPrompt,
} from './dialogState';
import { trackKeyboardInset } from './keyboardInset';
import { Modal, Scrim } from './Modal';

/** Draws the questions that `prompt`, `confirm` and `chooseOne` ask. */
export function DialogHost() {
  // The function that `trackKeyboardInset` returns serves as the effect's cleanup. The hook has to
  // stand above the early return, since hooks must run in the same order on every render.
  useEffect(trackKeyboardInset, []);
  const text = pendingPrompt.value;
  const yesOrNo = pendingConfirm.value;
  const choice = pendingChoice.value;
  if (!text && !yesOrNo && !choice) return null;
  // Keyed by `seq`, a newer question of the same kind mounts afresh; otherwise it would inherit
  // the typed text and the refusal of the one it replaced.
  return (
    <div class="orvu-questions">
      {text && <PromptDialog key={text.seq} request={text.request} onAnswer={answerPrompt} />}
      {choice && <ChoiceDialog key={choice.seq} request={choice.request} onAnswer={answerChoice} />}
      {yesOrNo && <ConfirmDialog key={yesOrNo.seq} request={yesOrNo.request} onAnswer={answerConfirm} />}
    </div>
  );
}

interface ChoiceDialogProps {
  readonly request: ChoiceRequest;
  readonly onAnswer: (value: string | null) => void;
}

/**
 * The most rows that one query shows.
 */
const shownChoices = 60;

function ChoiceDialog({ request, onAnswer }: ChoiceDialogProps) {
  const { title, searchLabel, choices } = request;
  const find = (query: string) => {
    // An empty key splits into one empty word, which every text contains, so the list then begins
    // with the first choices as they come.
    const words = searchKey(query).split(/\s+/);
    // Every word must occur somewhere, in any order: "jose sp" finds "Garden/José/Spring" but not
    // "Spring".
    const isFound = ({ label, detail = '' }: ListedChoice) =>
      words.every((word) => searchKey(`${detail}/${label}`).includes(word));
    // Cut only after filtering, so a choice beyond the first 60 can still be reached by typing
    // more.
    return choices.filter(isFound).slice(0, shownChoices);
  };
  return (
    <ChooserModal
      title={title}
      searchLabel={searchLabel}
      find={find}
      onPick={onAnswer}
      onClose={() => onAnswer(null)}
    />
  );
}

interface ConfirmDialogProps {
  readonly request: ConfirmRequest;
  readonly onAnswer: (confirmed: boolean) => void;
}

/** A yes or no. It opens with the focus on the answer that does no harm. */
export function ConfirmDialog({ request, onAnswer }: ConfirmDialogProps) {
  const { title, body, confirmLabel, destructive } = request;
  // Kept in state so that the ids to which the ARIA attributes point stay the same from render to
  // render.
  const [id] = useState(() => `orvu-confirm-${randomId()}`);
  const cancelButton = useRef<HTMLButtonElement>(null);
  const confirmButton = useRef<HTMLButtonElement>(null);
  // Enter pressed at once hits the focused button: Cancel for a destructive request, the
  // confirming one otherwise.
  useEffect(() => (destructive ? cancelButton : confirmButton).current?.focus(), [destructive]);

  return (
    <>
      <Scrim onPress={() => onAnswer(false)} />
      <div
        class="orvu-modal"
        role="alertdialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-body`}
        tabIndex={-1}
        onKeyDown={(event) => takeEscape(event, () => onAnswer(false))}
      >
        <div class="orvu-modal-head">
          <h2 class="orvu-modal-title" id={`${id}-title`} dir="auto">
            {title}
          </h2>
        </div>
        <div class="orvu-modal-body">
          <p id={`${id}-body`} dir="auto">
            {body}
          </p>
        </div>
        <div class="orvu-modal-foot">
          <button ref={cancelButton} type="button" class="orvu-btn mod-sm mod-ghost" onClick={() => onAnswer(false)}>
            <span>Cancel</span>
          </button>
          <button
            ref={confirmButton}
            type="button"
            class={`orvu-btn mod-sm mod-primary${destructive ? ' mod-danger' : ''}`}
            onClick={() => onAnswer(true)}
          >
            <span>{confirmLabel}</span>
          </button>
        </div>
      </div>
    </>
  );
}

interface PromptDialogProps {
  readonly request: PromptRequest;
  readonly onAnswer: (text: string | null) => void;
}

/** Asks for one line of text. */
export function PromptDialog({ request, onAnswer }: PromptDialogProps) {
  const { title, label, value, confirmLabel, refuse } = request;
  const [text, setText] = useState(value);
  const [refusal, setRefusal] = useState<string | null>(null);
  const field = useRef<HTMLInputElement>(null);
  // The field keeps the blanks as typed; the check, the button's state and the answer all use the
  // trimmed text.
  const typed = text.trim();

  // `Modal` first focuses its title in a layout effect. A frame later the field takes over, with
  // its text selected, so that typing replaces it.
  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      field.current?.focus();
      field.current?.select();
    });
    return () => cancelAnimationFrame(frame);
  }, []);

  const answer = () => {
    // A `refuse` that throws counts as a refusal, with the error's text as the reason; without a
    // `refuse`, any text passes.
    const outcome = resultOrFailure(() => refuse?.(typed) ?? null);
    const reason = 'failure' in outcome ? withoutKinds(outcome.failure) : outcome.result;
    setRefusal(reason);
    if (reason === null) onAnswer(typed);
  };
  // The disabled button doesn't stop Enter in the field, so blank text has to be turned away here
  // as well.
  const onKeyDown = (event: KeyboardEvent) => {
    // While a word is being composed, Enter picks a spelling.
    if (event.key !== 'Enter' || isImeKey(event) || typed === '') return;
    event.preventDefault();
    answer();
  };

  const cancel = () => onAnswer(null);
  return (
    <Modal
      title={title}
      onClose={cancel}
      foot={
        <>
          <TextButton label="Cancel" mods="mod-ghost" onClick={cancel} />
          <TextButton label={confirmLabel} mods="mod-primary" disabled={typed === ''} onClick={answer} />
        </>
      }
    >
      <input
        ref={field}
        class="orvu-input"
        value={text}
        aria-label={label}
        aria-invalid={refusal !== null}
        dir="auto"
        spellcheck={false}
        enterkeyhint="done"
        onInput={(event) => {
          setText(event.currentTarget.value);
          // The refusal was about the text before this change.
          setRefusal(null);
        }}
        onKeyDown={onKeyDown}
      />
      {refusal !== null && (
        <p class="orvu-prompt-refusal" role="alert" dir="auto">
          {refusal}
        </p>
      )}
    </Modal>
  );
}
