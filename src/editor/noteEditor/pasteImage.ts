import type { Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { errorText } from '../../bridge/hostErrors';
import { baseName } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { imageTypeExtensions, savePastedImage } from '../../state/files/attachments';
import { linkTextTo } from '../../state/vault/linkTargets';

async function embedImages(view: EditorView, images: readonly File[]): Promise<void> {
  for (const [index, image] of images.entries()) await embedImage(view, image, index > 0 ? ' ' : '');
}

async function embedImage(view: EditorView, image: File, before: string): Promise<void> {
  try {
    const path = await savePastedImage(image);
    const link = linkTextTo(path, view.dom.dataset.linksFrom, baseName(path)) ?? path;
    view.dispatch(view.state.replaceSelection(`${before}![[${link}]]`), {
      userEvent: 'input.paste',
      scrollIntoView: true,
    });
  } catch (error) {
    toastError(`The image was not pasted: ${errorText(error)}`);
  }
}

/** Spreadsheets put a picture beside the cells that are copied. */
const hasText = ({ clipboardData }: ClipboardEvent) => clipboardData?.getData('text/plain').trim() !== '';

/** A pasted picture becomes a file among the vault's attachments, and an embed in the text. */
export const pasteImageExtension: Extension = EditorView.domEventHandlers({
  paste(event, view) {
    const images = [...(event.clipboardData?.files ?? [])].filter(({ type }) => imageTypeExtensions.has(type));
    if (view.state.readOnly || images.length === 0 || hasText(event)) return false;
    event.preventDefault();
    void embedImages(view, images);
    return true;
  },
});
