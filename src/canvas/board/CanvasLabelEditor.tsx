/*
 * Shows a text field over the board while the session's `labelEdit` names a group or an edge, and
 * writes the typed text back as a board edit. `CanvasLabelEditor` follows the signals and looks up
 * the target; without one, or on a read-only board, it draws nothing. Enter, Escape and blur all
 * lead to `finish`, which ends the edit and hands the focus to the board.
 */
import { useLayoutEffect, useRef } from 'preact/hooks';
import { runFieldKey } from '../../shared/keyboard';
import { keepInSight } from '../cards/nearView';
import { editBoard } from '../commands/editBoard';
import { patchEdges, patchNodes } from '../document/editCanvas';
import { canvasEdgeIndex, placedNode } from '../document/readCanvas';
import { drawnEdgeGeometry } from '../edges/drawnEdges';
import type { Point } from '../geometry/rects';
import { focusBoard } from '../input/focusBoard';
import type { BoardSession } from '../session';
import { pointStyle } from './boxStyle';

type LabelEdit = NonNullable<BoardSession['labelEdit']['value']>;

const labelKinds = {
  group: { placeholder: 'Group name', name: 'Group name', step: 'Rename group', patch: patchNodes },
  edge: { placeholder: 'Label', name: 'Edge label', step: 'Edit label', patch: patchEdges },
} as const;

/** Where a label stands and what it says. Null when its group or edge is gone. */
function labelEditTarget(session: BoardSession, { kind, id }: LabelEdit): { at: Point; text: string } | null {
  const doc = session.store.doc.value;
  const group = kind === 'group' ? placedNode(doc, id) : undefined;
  const item = kind === 'group' ? group : canvasEdgeIndex(doc).get(id);
  // A group's own `x` and `y` serve as the point; an edge's label point comes from its drawn line.
  const at = kind === 'group' ? group : drawnEdgeGeometry(session, id)?.label;
  return item && at ? { at, text: typeof item.label === 'string' ? item.label : '' } : null;
}

interface LabelInputProps extends LabelEdit {
  readonly session: BoardSession;
  readonly at: Point;
  readonly text: string;
}

function CanvasLabelInput({ session, kind, id, at, text }: LabelInputProps) {
  const { placeholder, name, step, patch } = labelKinds[kind];
  const input = useRef<HTMLInputElement>(null);
  // Keeps the text of the first render, so a document that changes during typing alters neither
  // what Escape goes back to nor what counts as unchanged.
  const startText = useRef(text).current;
  const isFinished = useRef(false);

  useLayoutEffect(() => {
    input.current?.focus({ preventScroll: true });
    input.current?.select();
  }, []);
  useLayoutEffect(() => session.store.keepOpen(id), [session, id]);
  // `subscribe` also calls back at once, so the field is brought into sight when it mounts and
  // again whenever the board's size changes.
  useLayoutEffect(
    () =>
      session.camera.size.subscribe(() => input.current && keepInSight(session, input.current.getBoundingClientRect())),
    [session],
  );

  const finish = (typed: string) => {
    // Ending the edit takes the focus away, and the blur calls this again. Without the guard, the
    // blur after Escape would save the typed text.
    if (isFinished.current) return;
    isFinished.current = true;
    const label = typed.trim();
    if (label !== startText.trim()) {
      // A field left empty or with only spaces passes `undefined`, not an empty string.
      editBoard(session, step, (doc) => patch(doc, new Map([[id, { label: label || undefined }]])));
    }
    // A blur can come after `labelEdit` was set to another item; that newer edit must stay.
    if (session.labelEdit.peek()?.id === id) session.labelEdit.value = null;
    focusBoard(session);
  };

  return (
    <input
      ref={input}
      class="orvu-canvas-label-input"
      data-kind={kind}
      style={pointStyle(at)}
      defaultValue={startText}
      placeholder={placeholder}
      aria-label={name}
      spellcheck={false}
      enterkeyhint="done"
      onPointerDown={(event) => event.stopPropagation()}
      onBlur={(event) => finish(event.currentTarget.value)}
      onKeyDown={(event) => {
        const { value } = event.currentTarget;
        runFieldKey(event, { Enter: () => finish(value), Escape: () => finish(startText) });
      }}
    />
  );
}

/** The field in which the label of a group or an edge is typed. */
export function CanvasLabelEditor({ session }: { readonly session: BoardSession }) {
  const edit = session.labelEdit.value;
  if (!edit || session.readOnly.value) return null;
  const target = labelEditTarget(session, edit);
  // The key remounts the field for another target, so its refs start afresh.
  return target && <CanvasLabelInput key={`${edit.kind}:${edit.id}`} session={session} {...edit} {...target} />;
}
