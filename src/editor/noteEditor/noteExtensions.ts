import type { Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { vaultFilePaths } from '../../bridge/vaultTree';
import { followNoteLink, type LinkNavigation } from '../../state/followNoteLink';
import { preferences } from '../../state/settings/preferences';
import { resolveLinkTarget } from '../../state/vault/linkTargets';
import { propertySpecFor } from '../../state/vault/propertyTypes';
import { renderedNoteHtml } from '../../state/vault/renderedNotes';
import { tagNames } from '../../state/vault/tagNames';
import { vaultSchema } from '../../state/vault/vaultSchema';
import type { AutosaveOptions } from '../autosave/AutosaveSession';
import { autosaveSession } from '../autosave/autosave';
import { completionExtension } from '../completion/completionExtension';
import { enterIsForText } from '../completion/enterIsForText';
import { formatKeys } from '../format/FormatToolbar';
import { livePreviewDecorations } from '../preview/livePreview';
import { spellcheckCompartment } from '../setup/compartments';
import { livePreviewWidgets, type WidgetOptions } from '../widgets/livePreviewWidgets';
import { madeTasks } from '../widgets/madeTasks';
import { pasteImageExtension } from './pasteImage';

type MakeExtension = (path: string) => Extension;

const added: { readonly make: MakeExtension; readonly inEmbeds: boolean }[] = [];

/** Gives every note editor that opens from now on one more extension, made for the note's path as it is then. */
export function addNoteExtension(make: MakeExtension, { inEmbeds = true } = {}): void {
  added.push({ make, inEmbeds });
}

/** The file whose text is edited: a note, or a card's board. Its path is read whenever it is needed, and may change. */
export interface EditedFile {
  readonly path: string;
}

/** Live preview and completion for Markdown whose links are read from a file's place. */
export function previewAndCompletion(
  file: EditedFile,
  mountEmbed: WidgetOptions['mountEmbed'],
  onNavigate: typeof followNoteLink,
): Extension[] {
  const resolve = (target: string) => resolveLinkTarget(target, file.path);
  const preview: WidgetOptions = {
    get path() {
      return file.path;
    },
    resolve,
    onNavigate: (target: string, navigation: LinkNavigation) => onNavigate(target, navigation, file.path),
    renderNote: renderedNoteHtml,
    mountEmbed,
  };
  return [
    EditorView.editorAttributes.of(() => ({ 'data-links-from': file.path })),
    livePreviewDecorations(preview),
    livePreviewWidgets(preview),
    madeTasks,
    completionExtension({
      get path() {
        return file.path;
      },
      resolve,
      allPaths: () => vaultFilePaths.value,
      allTags: tagNames,
      schemaKeys: () => Object.keys(vaultSchema().properties),
      schemaValues(key) {
        const found = propertySpecFor(key, file.path, vaultSchema());
        return found && !found.spec.readonly ? found.options : [];
      },
      slash: () => preferences.peek().slashMenu,
    }),
    enterIsForText,
  ];
}

/**
 * What makes a text editor the editor of a note. It stands behind `baseExtensions`, and the order counts in two ways.
 * Keys and events go to extensions from first to last. CodeMirror runs transaction filters from last to first (and so
 * from the lowest precedence to the highest), each on what the one before has made of the transaction:
 *
 * 1. those of `addNoteExtension`, the one added last before the others
 * 2. `placeCarets` (carets): where what is written next belongs, beside marks that take no room
 * 3. `stepOverFolds` (carets): past folded lines
 * 4. `keepPropertiesClosed` (edits): nothing is written on the line that closes the properties
 * 5. `keepHiddenBeginning` (edits): hidden properties and the hidden title stay
 * 6. `keepCaretInBody` (carets): behind them
 * 7. CodeMirror's `indentOnInput` (edits); from here on they come from `baseExtensions`, and every editor has them
 * 8. `repairEdits` (edits): whole line ends, the byte-order mark in front
 * 9. `keepCaretInText` (carets): never behind a "\r" or before the byte-order mark
 *
 * An added filter thus sees an edit as it was asked for. What is really written is seen by view plugins, update
 * listeners and filters of `Prec.highest`. These filters change no edit that has no user event, such as a text from the
 * disk or from another person.
 */
export function noteExtensions(
  autosave: AutosaveOptions,
  mountEmbed: WidgetOptions['mountEmbed'],
  { onNavigate = followNoteLink, isEmbed = false } = {},
): Extension[] {
  return [
    previewAndCompletion(autosave, mountEmbed, onNavigate),
    formatKeys({ enabled: () => preferences.peek().inlineStyler }),
    pasteImageExtension,
    spellcheckCompartment.of([]),
    autosaveSession(autosave),
    added.filter(({ inEmbeds }) => inEmbeds || !isEmbed).map(({ make }) => make(autosave.path)),
  ];
}
