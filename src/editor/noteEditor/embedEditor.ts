import type { EditorView } from '@codemirror/view';
import { errorText, withoutKinds } from '../../bridge/hostErrors';
import { baseName } from '../../bridge/paths';
import { toast } from '../../shared/toast/toast';
import { preferences } from '../../state/settings/preferences';
import { renderedHtmlCache } from '../../state/vault/renderedNotes';
import { invalidateSchema } from '../../state/vault/revisions';
import type { AutosaveOptions } from '../autosave/AutosaveSession';
import { flushEditor } from '../autosave/autosave';
import { keepMine, keepTheirs } from '../autosave/keepMine';
import { type OpenedText, openText } from '../autosave/openText';
import { createEditor } from '../setup/createEditor';
import type { WidgetOptions } from '../widgets/livePreviewWidgets';
import { noteExtensions } from './noteExtensions';

/**
 * Shows embedded notes as editors of their own, while the preference `embedEditing` is on. Each saves itself, and says
 * so when it can't. Notes inside them are only read.
 */
export function embedEditorMounter(): WidgetOptions['mountEmbed'] {
  return (element, path) => {
    const opened = preferences.peek().embedEditing ? readable(path) : null;
    if (!opened) return null;
    const { view, destroy } = createEditor({
      doc: opened.text,
      editable: true,
      parent: element,
      extensions: noteExtensions(
        savingOptions(path, opened, () => view),
        () => null,
      ),
    });
    return destroy;
  };
}

/** Null for a note that can't be read: the embed says why. */
function readable(path: string): OpenedText | null {
  try {
    return openText(path);
  } catch {
    return null;
  }
}

/** An embed has no place for notices over its text: a toast tells of trouble, again whenever someone goes on writing. */
function savingOptions(path: string, opened: OpenedText, editor: () => EditorView): AutosaveOptions {
  let { hash } = opened.base;
  let isConflict = false;
  const tell = (text: string) => {
    const action = isConflict
      ? { label: 'Keep mine', run: () => tellFailure(() => keepMine(editor())) }
      : { label: 'Save again', run: () => void flushEditor(editor()) };
    toast(withoutKinds(text), action, 'error', undefined, { title: `${baseName(path)} isn’t saved` });
  };
  const tellFailure = (work: () => void) => {
    try {
      work();
    } catch (error) {
      tell(errorText(error));
    }
  };
  return {
    path,
    opened,
    onSaved(saved) {
      hash = saved;
      isConflict = false;
      renderedHtmlCache.delete(path);
      invalidateSchema();
    },
    onConflict(theirs) {
      isConflict = true;
      tellFailure(() => {
        const copy = keepTheirs(editor(), path, theirs, hash);
        tell(`It was changed elsewhere, too: that version is in ${copy}`);
      });
    },
    onTrouble({ reason, copy }) {
      tell(copy ? `${reason}: your text is in ${copy}` : reason);
    },
  };
}
