/*
 * Lists the files of a message as tiles, with buttons to open each one, save it to the vault or
 * save it elsewhere. Opening and saving elsewhere are requests to the bridge whose refusals are
 * shown as toasts here; saving to the vault is left to the functions of `saveToVault`.
 */
import type { MailAnswer, MailAttachment } from '../../bridge/records/mail';
import { mailOpenAttachment, mailSaveAttachmentAs } from '../../bridge/services/mail';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { formatBytes } from '../../shared/text/countTexts';
import { shortenFileName } from '../../shared/text/shortenMiddle';
import { fileIconOf } from '../../state/explorer/fileIcons';
import { answerOrRefusal, toastMailError } from '../mailErrors';
import { MailIconButton } from '../views/MailIconButton';
import { listedAttachments, saveAllAttachmentsToVault, saveAttachmentToVault } from './saveToVault';

/**
 * Takes a request already under way and waits for its answer. The click handlers do not wait for
 * it, so this is where a refusal reaches the user.
 */
async function reportRefusal(request: Promise<MailAnswer>): Promise<void> {
  const { ok, error } = await answerOrRefusal(request);
  // A refusal that brings no error text passes without a toast.
  if (!ok && error) toastMailError(error);
}

/**
 * `message` and `part` together identify the file in requests and in the list key; the file name
 * is for display, for the icon and for saving to the vault.
 */
function AttachmentTile({ message, part, filename, size }: MailAttachment) {
  return (
    <div class="orvu-mail-tile">
      <button
        type="button"
        class="orvu-mail-tile-open"
        title={filename}
        onClick={() => reportRefusal(mailOpenAttachment({ message, part }))}
      >
        <Icon name={fileIconOf(filename)} size={20} />
        <span class="orvu-mail-tile-name">
          <bdi>{shortenFileName(filename)}</bdi>
          <small>{formatBytes(size)}</small>
        </span>
      </button>
      <MailIconButton
        label="Save to vault"
        icon="folder-input"
        onClick={() => saveAttachmentToVault(message, part, filename)}
      />
      <MailIconButton
        label="Save as…"
        icon="download"
        onClick={() => reportRefusal(mailSaveAttachmentAs({ message, part }))}
      />
    </div>
  );
}

/** The files of a message, each to be opened or saved. */
export function AttachmentTiles({ attachments }: { readonly attachments: readonly MailAttachment[] }) {
  // The tiles, the empty check and “Save all” use this one list, so what is saved together is
  // exactly what is shown.
  const files = listedAttachments(attachments);
  if (files.length === 0) return null;
  return (
    <div class="orvu-mail-tiles">
      {files.map((file) => (
        <AttachmentTile key={`${file.message}/${file.part}`} {...file} />
      ))}
      {files.length > 1 && (
        <TextButton label="Save all to vault" mods="mod-ghost" onClick={() => saveAllAttachmentsToVault(files)} />
      )}
    </div>
  );
}
