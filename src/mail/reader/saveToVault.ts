import { type MailStore, mailStore } from '../../bridge/mailStore';
import type { MailAttachment } from '../../bridge/records/mail';
import { vaultStore } from '../../bridge/vaultStore';
import { refreshTree } from '../../bridge/vaultTree';
import { dirName } from '../../shared/pathParts';
import { toast } from '../../shared/toast/toast';
import { saveAttachment } from '../../state/files/attachments';
import { writeNewFile } from '../../state/files/newFile';
import { openFile, openNote } from '../../state/navigate';
import { preferences } from '../../state/settings/preferences';
import { createTaskNote } from '../../state/tasks/createTask';
import { toastMailError } from '../mailErrors';
import { mailThreadLink } from '../routes';

type AttachedFile = Pick<MailAttachment, 'message' | 'part' | 'filename'>;

/** Null without a store, and after a toast that tells of the failure. What was written until then stays. */
async function saving<T>(save: (store: MailStore) => T | Promise<T>): Promise<T | null> {
  const store = mailStore();
  try {
    return store ? await save(store) : null;
  } catch (failure) {
    toastMailError(failure);
    return null;
  }
}

async function saveFile(store: MailStore, { message, part, filename }: AttachedFile): Promise<string> {
  return saveAttachment(await store.attachment(message, part), filename);
}

/** Saves one after the other. Answers their paths by "<message>/<part>". */
async function saveFiles(store: MailStore, files: readonly AttachedFile[]): Promise<Record<string, string>> {
  const paths: Record<string, string> = {};
  for (const file of files) paths[`${file.message}/${file.part}`] = await saveFile(store, file);
  return paths;
}

/** The attachments that aren't shown inside the body. */
export function listedAttachments(attachments: readonly MailAttachment[]): readonly MailAttachment[] {
  return attachments.filter(({ inline }) => !inline);
}

/** Writes a conversation as a new note in the mail folder and opens it. */
export function saveThreadToVault(thread: string, withAttachments: boolean): Promise<string | null> {
  return saving(async (store) => {
    const messages = withAttachments ? (store.thread(thread)?.messages ?? []) : [];
    const paths = await saveFiles(store, listedAttachments(messages.flatMap(({ attachments }) => attachments)));
    const { stem, text } = await store.threadMarkdown(thread, paths);
    // The stem comes from a stranger's subject: it may not name a folder, nor a hidden file.
    const name = stem.replace(/[\\/:\p{Cc}]/gu, '-').replace(/^\.+/, '') || 'Email';
    const path = writeNewFile(preferences.peek().mailFolder, name, '.md', text);
    refreshTree();
    openNote(path);
    toast(`Saved to ${path}`);
    return path;
  });
}

/** Makes a task that links to a conversation, and opens it. */
export function createTaskFromThread(thread: string): Promise<string | null> {
  return saving((store) => {
    const subject =
      store
        .thread(thread)
        ?.subject.replace(/[\r\n]+/g, ' ')
        .trim() || 'Email';
    const path = createTaskNote(preferences.peek().taskFolder, subject);
    if (path === null) return null;
    const link = `[${subject.replace(/[\\[\]!<`]/g, '\\$&')}](${mailThreadLink(thread)})`;
    vaultStore().write(path, `${vaultStore().readText(path)}\n${link}\n`, null);
    refreshTree();
    openNote(path);
    return path;
  });
}

export function saveAttachmentToVault(message: string, part: string, filename: string): Promise<string | null> {
  return saving(async (store) => {
    const path = await saveFile(store, { message, part, filename });
    toast(`Saved to ${path}`, { label: 'Open', run: () => openFile(path) });
    return path;
  });
}

export async function saveAllAttachmentsToVault(attachments: readonly MailAttachment[]): Promise<void> {
  const [first] = Object.values((await saving((store) => saveFiles(store, attachments))) ?? {});
  if (first !== undefined) toast(`Saved ${attachments.length} files to ${dirName(first) || '/'}`);
}
