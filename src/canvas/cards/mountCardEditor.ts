import { undoDepth } from '@codemirror/commands';
import { Annotation, type Extension, Prec, Transaction } from '@codemirror/state';
import { EditorView, keymap, tooltips, type ViewUpdate } from '@codemirror/view';
import { previewAndCompletion } from '../../editor/noteEditor/noteExtensions';
import { pasteImageExtension } from '../../editor/noteEditor/pasteImage';
import { createEditor } from '../../editor/setup/createEditor';
import { newElement } from '../../shared/html/newElement';
import { sameJson } from '../../shared/mergeChanges';
import { text } from '../../shared/recordRules';
import { linkTargetPath, splitAnchor } from '../../shared/text/linkText';
import { singleSpanChange } from '../../shared/text/textChanges';
import { filePickerOpen } from '../../state/fileChooser';
import type { LinkNavigation } from '../../state/followNoteLink';
import { openUrl } from '../../state/openUrl';
import { resolveLinkTarget } from '../../state/vault/linkTargets';
import { openNoteLinkWithMods } from '../cardLinks';
import { editBoard } from '../commands/editBoard';
import { finishCardEditing } from '../commands/tools';
import { patchNodes } from '../document/editCanvas';
import { placedNode } from '../document/readCanvas';
import { isInEditedCard } from '../input/focusBoard';
import type { BoardSession } from '../session';
import { dispatchBoardKey } from '../shortcuts/boardKeys';
import { keepInSight, startNearView } from './nearView';

/** Marks a text that the board has already. */
const fromBoard = Annotation.define<true>();

function followCardLink(target: string, { create, external, mods }: LinkNavigation, from?: string): void {
  if (external) openUrl(target, mods.mod);
  else if (!create) {
    const { anchor } = splitAnchor(target.replace(/\|.*/s, ''));
    openNoteLinkWithMods(resolveLinkTarget(target, from) ?? linkTargetPath(target, from), anchor, mods);
  }
}

function blockPadding(element: Element): number {
  const { paddingTop, paddingBottom } = getComputedStyle(element);
  return Number.parseFloat(paddingTop) + Number.parseFloat(paddingBottom);
}

/** By how many world units the text is too tall for its card. */
function overflowOf({ contentDOM }: EditorView, body: HTMLElement): number {
  const card = body.closest('[data-canvas-node]');
  return card ? contentDOM.offsetHeight + blockPadding(body) + blockPadding(card) - card.clientHeight : 0;
}

/** A card clips and scales what is in it, so the popups stand outside. The editor's class brings their styles. */
function createPopupLayer(): HTMLElement {
  return document.body.appendChild(newElement('div', { className: 'cm-editor' }));
}

/**
 * Ends the editing when the focus has gone elsewhere on the page. It goes on with another app in front, and while a file
 * is chosen for the text.
 */
function finishOnBlur(session: BoardSession, id: string): Extension {
  const decide = () => {
    const hasLeft = document.hasFocus() && !filePickerOpen.peek() && !isInEditedCard(session, document.activeElement);
    if (hasLeft && session.editing.peek() === id) finishCardEditing(session);
  };
  return EditorView.domEventObservers({ focusout: () => void setTimeout(decide) });
}

/** Takes back the latest step that shows. Typing that was undone letter by letter is a step, too, but changes nothing. */
function undoOnBoard(session: BoardSession): boolean {
  const { store } = session;
  finishCardEditing(session);
  const shown = store.doc.peek();
  while (store.undo() !== null && sameJson(store.doc.peek(), shown));
  return true;
}

/**
 * Edits the text of a card inside `body`, and answers what ends that. Every change is in the store at once, a text that
 * reaches the store in another way is in the editor at once, and the card grows with its text.
 */
export function mountCardEditor(session: BoardSession, id: string, body: HTMLElement): () => void {
  const { store } = session;
  const card = () => placedNode(store.doc.peek(), id);
  const patchCard = (patch: { text: string } | { height: number }) =>
    editBoard(session, 'Edit text', (doc) => patchNodes(doc, new Map([[id, patch]])), { coalesce: `text:${id}` });

  let frame = 0;
  const settleSoon = () => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(() => {
      const [node, overflow] = [card(), overflowOf(view, body)];
      if (node && overflow > 0) patchCard({ height: node.height + Math.ceil(overflow) });
      const caret = view.coordsAtPos(view.state.selection.main.head);
      if (session.camera.isFlying) settleSoon();
      else if (caret) keepInSight(session, caret);
    });
  };
  const write = ({ docChanged, selectionSet, transactions, state }: ViewUpdate) => {
    if (selectionSet) settleSoon();
    if (!docChanged || transactions.every((transaction) => transaction.annotation(fromBoard))) return;
    patchCard({ text: state.doc.toString() });
    settleSoon();
  };

  const popups = createPopupLayer();
  const { view, destroy } = createEditor({
    doc: text(card()?.text, ''),
    editable: true,
    parent: body,
    extensions: [
      previewAndCompletion(session, () => null, followCardLink),
      pasteImageExtension,
      // With nothing typed that could be taken back, the key is about the board again.
      keymap.of([{ key: 'Mod-z', run: ({ state }) => undoDepth(state) === 0 && undoOnBoard(session) }]),
      Prec.highest(EditorView.domEventHandlers({ keydown: (event) => dispatchBoardKey(session, event, true) })),
      EditorView.updateListener.of(write),
      finishOnBlur(session, id),
      tooltips({ parent: popups }),
    ],
  });
  const letGo = store.keepOpen(id);
  const stopFollowing = store.doc.subscribe(() => {
    const node = card();
    const changes = node && singleSpanChange(view.state.doc.toString(), text(node.text, ''));
    if (changes) view.dispatch({ changes, annotations: [fromBoard.of(true), Transaction.addToHistory.of(false)] });
  });
  view.dispatch({ selection: { anchor: view.state.doc.length } });
  view.focus();
  const endNearView = startNearView(session, id);
  // The on-screen keyboard takes half of the page, a moment after the focus came.
  const stopMeasuring = session.camera.size.subscribe(settleSoon);

  return () => {
    cancelAnimationFrame(frame);
    stopFollowing();
    stopMeasuring();
    endNearView();
    letGo();
    destroy();
    popups.remove();
    store.endCoalesce();
  };
}
