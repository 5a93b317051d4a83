import { renderedNoteHtml } from '../../state/vault/renderedNotes';
import { livePreviewDecorations } from '../preview/livePreview';
import { rehearseEditor } from '../setup/rehearseEditor';
import { livePreviewWidgets } from '../widgets/livePreviewWidgets';

const nothing = () => null;

/** Rehearses the editor as notes have it. */
export function rehearseNote(): void {
  const place = { path: '', resolve: nothing, onNavigate: nothing };
  const widgets = livePreviewWidgets({ ...place, renderNote: renderedNoteHtml, mountEmbed: nothing });
  rehearseEditor([livePreviewDecorations(place), widgets]);
}
