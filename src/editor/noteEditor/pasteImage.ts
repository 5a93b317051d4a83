import type { Extension } from '@codemirror/state';
import { EditorView } from '@codemirror/view';
import { errorText } from '../../bridge/hostErrors';
import { baseName } from '../../shared/pathParts';
import { toastError } from '../../shared/toast/toast';
import { imageTypeExtensions, saveDroppedImage, savePastedImage } from '../../state/files/attachments';
import { linkTextTo } from '../../state/vault/linkTargets';

type Save = (image: File) => Promise<string>;

async function embedImages(view: EditorView, images: readonly File[], save: Save): Promise<void> {
  for (const [index, image] of images.entries()) await embedImage(view, image, save, index > 0 ? ' ' : '');
}

async function embedImage(view: EditorView, image: File, save: Save, before: string): Promise<void> {
  try {
    const path = await save(image);
    const link = linkTextTo(path, view.dom.dataset.linksFrom, baseName(path)) ?? path;
    view.dispatch(view.state.replaceSelection(`${before}![[${link}]]`), {
      userEvent: 'input.paste',
      scrollIntoView: true,
    });
  } catch (error) {
    toastError(`The image was not pasted: ${errorText(error)}`);
  }
}

/**
 * Whether a paste is about its text: spreadsheets put a picture beside the cells that are copied. Who copies a file may find
 * its name as the text.
 */
export function bringsText({ clipboardData }: ClipboardEvent): boolean {
  const text = clipboardData?.getData('text/plain').trim() ?? '';
  return text !== '' && ![...(clipboardData?.files ?? [])].some(({ name }) => text.endsWith(name));
}

const imagesIn = (data: DataTransfer | null) =>
  [...(data?.files ?? [])].filter(({ type }) => imageTypeExtensions.has(type));

/** A picture that is pasted or dropped becomes a file among the vault's attachments, and an embed in the text. */
export const pasteImageExtension: Extension = EditorView.domEventHandlers({
  paste(event, view) {
    const images = imagesIn(event.clipboardData);
    if (view.state.readOnly || images.length === 0 || bringsText(event)) return false;
    event.preventDefault();
    void embedImages(view, images, savePastedImage);
    return true;
  },
  drop(event, view) {
    const images = imagesIn(event.dataTransfer);
    if (view.state.readOnly || images.length === 0) return false;
    event.preventDefault();
    const anchor = view.posAtCoords({ x: event.clientX, y: event.clientY }, false);
    view.dispatch({ selection: { anchor }, userEvent: 'select.pointer' });
    view.focus();
    void embedImages(view, images, saveDroppedImage);
    return true;
  },
});
