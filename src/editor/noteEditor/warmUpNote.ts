import { renderedNoteHtml } from '../../state/vault/renderedNotes';
import { livePreviewDecorations } from '../preview/livePreview';
import { warmUpEditor } from '../setup/warmUpEditor';
import { livePreviewWidgets } from '../widgets/livePreviewWidgets';

const nothing = () => null;

/** Warms up the editor with the extensions that notes have. */
export function warmUpNote(): void {
  const place = { path: '', resolve: nothing, onNavigate: nothing };
  const widgets = livePreviewWidgets({ ...place, renderNote: renderedNoteHtml, mountEmbed: nothing });
  warmUpEditor([livePreviewDecorations(place), widgets]);
}
