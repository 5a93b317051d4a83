import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { Icon } from '../../shared/icons/Icon';
import { liftToasts } from '../../shared/toast/toast';
import { SendButtons } from './SendLater';

interface ComposeFooterProps {
  readonly canSend: boolean;
  readonly preview: boolean;
  readonly status: string;
  readonly onSend: (time?: number) => void;
  readonly onPreview: () => void;
  readonly onOpenInTab: (() => void) | null;
  readonly onDiscard: () => void;
}

/** Stays at the foot of the form, above the keyboard. */
export function ComposeFooter(props: ComposeFooterProps) {
  const { canSend, preview, status, onSend, onPreview, onOpenInTab, onDiscard } = props;
  return (
    <div ref={liftToasts} class="orvu-mail-compose-footer">
      <SendButtons disabled={!canSend} onSend={onSend} />
      <button
        type="button"
        class="orvu-btn mod-sm mod-ghost orvu-mail-compose-preview-btn"
        aria-label="Preview"
        aria-pressed={preview}
        onClick={onPreview}
      >
        <Icon name="eye" />
        <span>Preview</span>
      </button>
      {onOpenInTab && <TextButton label="Open in tab" mods="mod-ghost" onClick={onOpenInTab} />}
      <span class="orvu-mail-compose-status">{status}</span>
      <IconButton icon="trash-2" label="Discard" onClick={onDiscard} />
    </div>
  );
}
