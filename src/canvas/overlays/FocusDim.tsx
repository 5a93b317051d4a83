import { useState } from 'preact/hooks';
import { strokeBounds } from '../ink/strokes';
import { focusScope } from '../scene/focusScope';
import type { BoardSession } from '../session';

const dimmedAttributes = ['canvas-node', 'canvas-group', 'canvas-edge', 'canvas-stroke', 'portal-edge'];

let lastFocusScope = 0;

/** Dims what has nothing to do with the selection. It is one style rule, so that no card is drawn again for it. */
export function FocusDim({ session: { store, focusMode } }: { readonly session: BoardSession }) {
  const [number] = useState(() => ++lastFocusScope);
  const scope = focusMode.value ? focusScope(store.doc.value, store.selection.value, strokeBounds) : null;
  if (!scope) return null;
  const ids = [...scope].map((id) => CSS.escape(id));
  const dimmed = dimmedAttributes.map(
    (name) => `[data-${name}]:not(${ids.map((id) => `[data-${name}="${id}"]`).join()})`,
  );
  const world = `.orvu-canvas:has(> [data-focus-scope="${number}"]) > .orvu-canvas-world`;
  return <style data-focus-scope={number}>{`${world} :is(${dimmed.join()}) { opacity: 0.2; }`}</style>;
}
