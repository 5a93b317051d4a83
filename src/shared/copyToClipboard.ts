import { toast, toastError } from './toast/toast';

/** Copies a text or a PNG picture, also one that is still being made, and says so once it really can be pasted. Without a message it tells only of a failure. */
export async function copyToClipboard(
  content: string | Blob | Promise<Blob>,
  message: string | null = 'Copied',
): Promise<void> {
  try {
    const copied = await content;
    if (typeof copied === 'string') await navigator.clipboard.writeText(copied);
    else await navigator.clipboard.write([new ClipboardItem({ [copied.type]: copied })]);
    if (message !== null) toast(message);
  } catch (error) {
    console.warn('orvu: nothing was copied', error);
    toastError('Nothing was copied');
  }
}

/** For a text that went nowhere, and whose place on the screen is gone: nobody should have to type or say it again. */
export function offerToCopy(text: string, message = `“${text}” was not written`): void {
  toast(message, { label: 'Copy', run: () => void copyToClipboard(text) }, 'error');
}
