import { useLayoutEffect, useRef } from 'preact/hooks';
import type { CanvasNodeRecord } from '../../bridge/records/boards';
import type { BoardSession } from '../session';
import { mountCardEditor } from './mountCardEditor';

/** The editor of notes inside a text card. One run of editing is one undo step of the board. */
export function CardTextEditor({ session, node }: { readonly session: BoardSession; readonly node: CanvasNodeRecord }) {
  const body = useRef<HTMLDivElement>(null);
  useLayoutEffect(
    () => (body.current ? mountCardEditor(session, node.id, body.current) : undefined),
    [session, node.id],
  );
  return <div ref={body} class="orvu-canvas-card-body orvu-canvas-card-editor" data-canvas-interactive="" />;
}
