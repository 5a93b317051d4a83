import type { Extension } from '@codemirror/state';
import { vaultFilePaths } from '../../bridge/vaultTree';
import { followNoteLink } from '../../state/followNoteLink';
import { preferences } from '../../state/settings/preferences';
import { resolveLinkTarget } from '../../state/vault/linkTargets';
import { propertySpecFor } from '../../state/vault/propertyTypes';
import { renderedNoteHtml } from '../../state/vault/renderedNotes';
import { tagNames } from '../../state/vault/tagNames';
import { vaultSchema } from '../../state/vault/vaultSchema';
import type { AutosaveOptions } from '../autosave/AutosaveSession';
import { autosaveSession } from '../autosave/autosave';
import { completionExtension } from '../completion/completionExtension';
import { formatKeys } from '../format/FormatToolbar';
import { livePreviewDecorations } from '../preview/livePreview';
import { spellcheckCompartment } from '../setup/compartments';
import { livePreviewWidgets, type WidgetOptions } from '../widgets/livePreviewWidgets';

type MakeExtension = (path: string) => Extension;

const added: MakeExtension[] = [];

/** Gives every note editor that opens from now on one more extension, made for the note's path. */
export function addNoteExtension(extension: MakeExtension): void {
  added.push(extension);
}

/** What makes a text editor the editor of a note. The order counts: what comes first gets keys and changes first. */
export function noteExtensions(autosave: AutosaveOptions, mountEmbed: WidgetOptions['mountEmbed']): Extension[] {
  const { path } = autosave;
  const place = { path, resolve: resolveLinkTarget, onNavigate: followNoteLink };
  return [
    livePreviewDecorations(place),
    livePreviewWidgets({ ...place, renderNote: renderedNoteHtml, mountEmbed }),
    completionExtension({
      path,
      resolve: resolveLinkTarget,
      allPaths: () => vaultFilePaths.value,
      allTags: tagNames,
      schemaKeys: () => Object.keys(vaultSchema().properties),
      schemaValues(key) {
        const found = propertySpecFor(key, path, vaultSchema());
        return found && !found.spec.readonly ? found.options : [];
      },
      slash: () => preferences.peek().slashMenu,
    }),
    formatKeys({ enabled: () => preferences.peek().inlineStyler }),
    spellcheckCompartment.of([]),
    autosaveSession(autosave),
    added.map((extension) => extension(path)),
  ];
}
