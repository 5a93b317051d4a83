import { readMeta } from '../../bridge/indexLookups';
import { withFallback } from '../../shared/withFallback';
import { preferences } from '../../state/settings/preferences';
import { renderedHtmlCache } from '../../state/vault/renderedNotes';
import { invalidateSchema } from '../../state/vault/revisions';
import type { AutosaveOptions } from '../autosave/AutosaveSession';
import { keepTheirs, type OtherVersion } from '../autosave/keepMine';
import { openText } from '../autosave/openText';
import { createEditor } from '../setup/createEditor';
import { ensureBodyCaret } from '../title/bodyCaret';
import type { WidgetOptions } from '../widgets/livePreviewWidgets';
import { noteExtensions } from './noteExtensions';

interface EmbedEditorOptions {
  /** An embedded note was changed elsewhere in the places that were written on here. */
  readonly onConflict: (path: string, other: OtherVersion) => void;
}

/**
 * Shows embedded notes as editors of their own, while the preference `embedEditing` is on. Each saves itself; what goes
 * wrong with that is an error of the vault. Notes inside them are only read.
 */
export function embedEditorMounter({ onConflict }: EmbedEditorOptions): WidgetOptions['mountEmbed'] {
  return (element, path) => {
    // Of a note that can't be read, the embed says why.
    const opened = preferences.peek().embedEditing ? withFallback(() => openText(path), null) : null;
    if (!opened) return null;
    const autosave: AutosaveOptions = {
      path,
      opened,
      onSaved() {
        renderedHtmlCache.delete(path);
        invalidateSchema(path);
      },
      onConflict: (theirs) => onConflict(path, keepTheirs(view, path, theirs, readMeta(path)?.hash ?? '')),
    };
    const { view, destroy } = createEditor({
      doc: opened.text,
      editable: true,
      parent: element,
      extensions: noteExtensions(autosave, () => null, { isEmbed: true }),
    });
    ensureBodyCaret(view);
    return destroy;
  };
}
