import { toast } from './toast/toast';

/** Copies a text or a PNG picture, and says so once it really is on the clipboard. */
export async function copyToClipboard(content: string | Blob, message = 'Copied'): Promise<void> {
  try {
    if (typeof content === 'string') await navigator.clipboard.writeText(content);
    else await navigator.clipboard.write([new ClipboardItem({ [content.type]: content })]);
    toast(message);
  } catch {
    toast('Nothing was copied: the clipboard can’t be reached', undefined, 'error');
  }
}
