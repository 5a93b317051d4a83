/*
 * Shows a board in a leaf; any leaf mode other than 'read' opens it for editing.
 */
import { activeLeafMode } from '../../state/leaves';
import { CanvasBoard } from './CanvasBoard';

/** A board in the open leaf. */
export function CanvasScreen({ leafId, target }: { readonly leafId: string; readonly target: string }) {
  return <CanvasBoard path={target} leafId={leafId} mode={activeLeafMode.value === 'read' ? 'read' : 'edit'} />;
}
