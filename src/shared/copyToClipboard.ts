import { toast } from './toast/toast';

/** Copies a text or a PNG picture, also one that is still being made, and says so once it really can be pasted. */
export async function copyToClipboard(content: string | Blob | Promise<Blob>, message = 'Copied'): Promise<void> {
  try {
    const copied = await content;
    if (typeof copied === 'string') await navigator.clipboard.writeText(copied);
    else await navigator.clipboard.write([new ClipboardItem({ [copied.type]: copied })]);
    toast(message);
  } catch (error) {
    console.warn('orvu: nothing was copied', error);
    toast('Nothing was copied', undefined, 'error');
  }
}
