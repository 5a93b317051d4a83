import { vaultStore } from '../../bridge/vaultStore';
import { baseName } from '../../shared/pathParts';
import { toast } from '../../shared/toast/toast';
import { withFallback } from '../../shared/withFallback';
import { changeMail } from '../changeMail';
import { requireMailStore, toastMailError } from '../mailErrors';
import { bumpMail } from '../mailState';

const attachings = new Set<{ readonly key: string }>();

/** Whether chosen files are still being read for a draft, which takes seconds for one that lies in a cloud. */
export function isAttachingTo(key: string): boolean {
  return [...attachings].some((attaching) => attaching.key === key);
}

/** The host takes a file in one call, which holds up the page: for a second or more from this size on. */
const slowFileBytes = 10_000_000;

/** Settles once the text can be read, with what takes it away. */
function announce(text: string): Promise<() => void> {
  const dismiss = toast(text, undefined, 'success', undefined, { icon: 'paperclip' });
  return new Promise((resolve) => setTimeout(resolve, 50, dismiss));
}

/** The first failure skips the rest. */
export async function attachFilesToDraft(key: string, files: readonly File[]): Promise<void> {
  const attaching = { key };
  attachings.add(attaching);
  try {
    for (const file of files) {
      const bytes = new Uint8Array(await file.arrayBuffer());
      const dismiss = bytes.length > slowFileBytes ? await announce(`Attaching ${file.name}…`) : null;
      requireMailStore().addDraftFile(key, null, bytes, file.name);
      dismiss?.();
      // At once, so that the form shows each file that would be sent.
      bumpMail();
    }
  } catch (failure) {
    toastMailError(failure);
    bumpMail();
  } finally {
    attachings.delete(attaching);
  }
}

export function attachVaultFileToDraft(key: string, path: string): void {
  changeMail((store) => store.addDraftFile(key, null, vaultStore().read(path), baseName(path)));
}

export function removeDraftAttachment(key: string, name: string): void {
  changeMail((store) => store.removeDraftFile(key, name));
}

/** The vault file that a drag names by its text; null for files, addresses and any other text. */
export function draggedVaultPath(data: DataTransfer | null): string | null {
  const text = data && data.files.length === 0 ? data.getData('text/plain') : '';
  if (text === '' || /[\r\n]|^[a-z][a-z\d+.-]*:/i.test(text)) return null;
  return withFallback(() => vaultStore().exists(text), false) ? text : null;
}

/** Attaches the files of a drop or a paste. False when it carries none. */
export function attachTransferredFiles(key: string, data: DataTransfer | null): boolean {
  const files = [...(data?.files ?? [])];
  if (files.length > 0) void attachFilesToDraft(key, files);
  return files.length > 0;
}
