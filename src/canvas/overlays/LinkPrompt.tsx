/*
 * Asks for a web address at a world point, then edits an existing link card or adds a new one.
 * LinkPromptHost mounts the prompt from session.prompt; an id in it means an existing card, none
 * means a new one. Enter submits, while Escape or leaving the field closes without a change. Both
 * ways end in the same close function.
 */
import { useState } from 'preact/hooks';
import { isImeKey } from '../../shared/keyboard';
import { text } from '../../shared/recordRules';
import { normaliseWebAddress } from '../../shared/text/webAddress';
import { toastError } from '../../shared/toast/toast';
import { pointStyle } from '../board/boxStyle';
import { addLinkCard } from '../commands/addCards';
import { editBoard } from '../commands/editBoard';
import { patchNodes } from '../document/editCanvas';
import { canvasNodeIndex } from '../document/readCanvas';
import { focusBoard } from '../input/focusBoard';
import type { BoardSession } from '../session';
import { insideBoard, screenPlace } from './screenPlace';
import { useFocusOnOpen } from './useFocusOnOpen';

interface LinkPromptProps {
  readonly session: BoardSession;
  readonly prompt: NonNullable<BoardSession['prompt']['value']>;
}

const promptSize = { width: 308, height: 64 };

/** Asks for the address of a link card, or of a new one. */
function LinkPrompt({ session, prompt }: LinkPromptProps) {
  const { store, camera } = session;
  const { id, at } = prompt;
  const field = useFocusOnOpen<HTMLInputElement>();
  const storedUrl = () => (id === undefined ? '' : text(canvasNodeIndex(store.doc.peek()).get(id)?.url, ''));
  // Kept from the first render, so that a change to the card while the prompt is open does not
  // alter the field's default.
  const [firstUrl] = useState(storedUrl);

  const close = () => {
    // Moving the focus to the board blurs the field, which calls close again. By then the signal
    // no longer holds this prompt, so the second call does nothing. The same test keeps a late
    // blur from closing a newer prompt.
    if (session.prompt.peek() !== prompt) return;
    session.prompt.value = null;
    focusBoard(session);
  };
  const submit = () => {
    // Null means that the text is no address; the prompt then stays open with what was typed.
    const url = normaliseWebAddress(field.current?.value ?? '');
    if (url === null) {
      toastError('That is not a web address');
      return;
    }
    close();
    // The stored address is read afresh, so submitting an unchanged one makes no edit.
    if (id === undefined) addLinkCard(session, url, at);
    else if (url !== storedUrl()) editBoard(session, 'Edit link', (doc) => patchNodes(doc, new Map([[id, { url }]])));
  };
  const onKeyDown = (event: KeyboardEvent) => {
    // Enter and Escape also confirm or cancel an input method's composition, and those presses
    // must not submit or close.
    if (isImeKey(event)) return;
    if (event.key === 'Enter') submit();
    else if (event.key === 'Escape') close();
    else return;
    event.preventDefault();
  };

  const place = insideBoard(camera, screenPlace(camera, at), promptSize);
  return (
    <div class="orvu-canvas-prompt" data-canvas-chrome="" style={pointStyle(place)}>
      <input
        ref={field}
        type="url"
        class="orvu-input"
        defaultValue={firstUrl}
        placeholder="Paste or type a web address"
        aria-label="Web address"
        spellcheck={false}
        onKeyDown={onKeyDown}
        onBlur={close}
      />
    </div>
  );
}

/**
 * The key is made of the id and the place, so a prompt for another card or point mounts anew, with
 * its own default text and focus.
 */
export function LinkPromptHost({ session }: Pick<LinkPromptProps, 'session'>) {
  const prompt = session.prompt.value;
  if (!prompt || session.readOnly.value) return null;
  return <LinkPrompt key={`${prompt.id}:${prompt.at.x}:${prompt.at.y}`} session={session} prompt={prompt} />;
}
