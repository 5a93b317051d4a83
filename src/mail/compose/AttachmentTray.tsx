import { useRef } from 'preact/hooks';
import type { MailDraft } from '../../bridge/records/mail';
import { TextButton } from '../../shared/controls/TextButton';
import { keepWriting } from '../../shared/focus';
import { attachFilesToDraft, removeDraftAttachment } from '../drafts/draftFiles';
import { FileChip } from './RemovableChip';

interface AttachmentTrayProps {
  readonly draftKey: string;
  readonly files: MailDraft['attachments'];
}

export function AttachmentTray({ draftKey, files }: AttachmentTrayProps) {
  const chooser = useRef<HTMLInputElement>(null);
  const attach = (input: HTMLInputElement) => {
    void attachFilesToDraft(draftKey, [...(input.files ?? [])]);
    input.value = '';
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: whoever is writing goes on after a press
    <div class="orvu-mail-actions orvu-mail-compose-files" onMouseDown={keepWriting}>
      {files.map((file) => (
        <FileChip key={file.filename} file={file} onRemove={() => removeDraftAttachment(draftKey, file.filename)} />
      ))}
      <TextButton label="Attach" icon="paperclip" onClick={() => chooser.current?.click()} />
      <input ref={chooser} type="file" multiple hidden onChange={(event) => attach(event.currentTarget)} />
    </div>
  );
}
