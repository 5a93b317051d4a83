import { type Extension, Prec } from '@codemirror/state';
import { EditorView, keymap } from '@codemirror/view';
import type { RefObject } from 'preact';
import { useLayoutEffect, useRef } from 'preact/hooks';
import { vaultStore } from '../../bridge/vaultStore';
import { previewAndCompletion } from '../../editor/noteEditor/noteExtensions';
import { bringsText } from '../../editor/noteEditor/pasteImage';
import { createEditor, type EditorHandle } from '../../editor/setup/createEditor';
import { findFrontmatter } from '../../shared/text/frontmatterBounds';
import { toastIfFails } from '../../shared/toast/toast';
import { followNoteLink, type LinkNavigation } from '../../state/followNoteLink';
import { openUrl } from '../../state/openUrl';
import { attachTransferredFiles, attachVaultFileToDraft, draggedVaultPath } from '../drafts/draftFiles';
import { toastMailError } from '../mailErrors';

interface MailComposeBodyProps {
  readonly draftKey: string;
  readonly initial: string;
  /** Holds the editor while there is one. */
  readonly handle: RefObject<EditorHandle | null>;
  readonly onChange: (text: string) => void;
  readonly onSend: () => void;
}

/** The footer lies over the foot of the text. */
const footerClearance = 72;

function followLink(target: string, navigation: LinkNavigation): void {
  if (navigation.create) return;
  if (navigation.external) openUrl(target, navigation.mods.mod);
  else followNoteLink(target, navigation);
}

function insertNote(view: EditorView, path: string, { clientX: x, clientY: y }: DragEvent): void {
  toastIfFails(() => {
    const text = new TextDecoder().decode(vaultStore().read(path));
    const frontmatter = findFrontmatter(text);
    const from = view.posAtCoords({ x, y }) ?? view.state.selection.main.head;
    const changes = view.state.changes({ from, insert: text.slice(frontmatter?.closed ? frontmatter.end : 0) });
    view.dispatch({ changes, selection: { anchor: changes.mapPos(from, 1) }, userEvent: 'input.drop' });
    view.focus();
  }, toastMailError);
}

/** Files are attached, unless text was copied with them; a dropped note goes in as text, unless Mod is held. */
function fileHandlers(key: string): Extension {
  return EditorView.domEventHandlers({
    paste: (event) => !bringsText(event) && attachTransferredFiles(key, event.clipboardData),
    drop(event, view) {
      if (attachTransferredFiles(key, event.dataTransfer)) return true;
      const path = draggedVaultPath(event.dataTransfer);
      if (path === null) return false;
      if (/\.md$/i.test(path) && !event.metaKey && !event.ctrlKey) insertNote(view, path, event);
      else attachVaultFileToDraft(key, path);
      return true;
    },
  });
}

/** The body of a draft, written like a note at the root of the vault. */
export function MailComposeBody(props: MailComposeBodyProps) {
  const { draftKey, handle } = props;
  const parent = useRef<HTMLDivElement>(null);
  const latest = useRef(props);
  latest.current = props;
  useLayoutEffect(() => {
    if (!parent.current) return;
    const send = () => {
      latest.current.onSend();
      return true;
    };
    const editor = createEditor({
      doc: latest.current.initial,
      editable: true,
      parent: parent.current,
      extensions: [
        Prec.highest([keymap.of([{ key: 'Mod-Enter', run: send }]), fileHandlers(draftKey)]),
        previewAndCompletion({ path: `${draftKey}.md` }, () => null, followLink),
        EditorView.contentAttributes.of({ 'aria-label': 'Message' }),
        EditorView.scrollMargins.of(() => ({ bottom: footerClearance })),
        EditorView.updateListener.of(({ docChanged, state }) => {
          if (docChanged) latest.current.onChange(state.doc.toString());
        }),
      ],
    });
    handle.current = editor;
    return () => {
      handle.current = null;
      editor.destroy();
    };
  }, [draftKey, handle]);
  return <div ref={parent} class="orvu-mail-compose-body" />;
}
