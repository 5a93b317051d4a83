import { withFallback } from '../../shared/withFallback';
import { followNoteLink } from '../../state/followNoteLink';
import { renderedHtmlCache } from '../../state/vault/renderedNotes';
import { invalidateSchema } from '../../state/vault/revisions';
import { openText } from '../autosave/openText';
import { createEditor } from '../setup/createEditor';
import { ensureBodyCaret } from '../title/bodyCaret';
import { titleFacet } from '../title/titleField';
import { noteExtensions } from './noteExtensions';

/**
 * Builds the editor of a note inside an element of another screen, such as a peek. It saves itself, holds no further
 * editors, and creates no notes behind links. Answers what destroys it; null when the note can't be read. A first heading
 * that `isTitle` knows is hidden, since the screen shows it above the text.
 */
export function mountNoteEditor(
  element: HTMLElement,
  path: string,
  editable: boolean,
  onDirty: (dirty: boolean) => void,
  isTitle: (heading: string, path: string) => boolean = () => false,
): (() => void) | null {
  const opened = withFallback(() => openText(path), null);
  if (!opened) return null;
  element.contentEditable = 'false';
  const file = {
    path,
    opened,
    onDirty,
    onSaved() {
      renderedHtmlCache.delete(file.path);
      invalidateSchema(file.path);
    },
    onMoved(to: string) {
      file.path = to;
    },
  };
  const followExisting: typeof followNoteLink = (target, navigation, from) => {
    if (!navigation.create) followNoteLink(target, navigation, from);
  };
  const extensions = [
    titleFacet.of((heading) => isTitle(heading, file.path)),
    noteExtensions(file, () => null, { onNavigate: followExisting }),
  ];
  const { view, destroy } = createEditor({ doc: opened.text, editable, parent: element, extensions });
  ensureBodyCaret(view);
  return destroy;
}
