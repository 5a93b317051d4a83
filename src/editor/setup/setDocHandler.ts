import type { EditorView } from '@codemirror/view';

/** Takes the new text of an editor whose document belongs to somebody else, as it does while several people write. */
export type SetDocHandler = (text: string) => void;

export const setDocHandlers = new WeakMap<EditorView, SetDocHandler>();

/** From now on `setDoc` of this editor calls `handler` instead of changing the document; null ends that. */
export function setDocHandler(view: EditorView, handler: SetDocHandler | null): void {
  if (handler) setDocHandlers.set(view, handler);
  else setDocHandlers.delete(view);
}
