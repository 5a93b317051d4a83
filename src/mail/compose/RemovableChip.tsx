import type { ComponentChildren } from 'preact';
import { classNames } from '../../shared/classNames';
import { keepFocus } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import { formatBytes } from '../../shared/text/countTexts';

interface RemovableChipProps {
  readonly title: string;
  readonly invalid?: boolean;
  readonly onRemove: (() => void) | undefined;
  readonly children: ComponentChildren;
}

/** A recipient or a file of a draft. */
export function RemovableChip({ title, invalid, onRemove, children }: RemovableChipProps) {
  return (
    <span class={classNames('orvu-chip orvu-mail-chip', invalid && 'mod-invalid')} title={title}>
      {children}
      {onRemove && (
        <button type="button" class="orvu-chip-remove" aria-label="Remove" onMouseDown={keepFocus} onClick={onRemove}>
          <Icon name="x" size={13} />
        </button>
      )}
    </span>
  );
}

interface FileChipProps {
  readonly file: { readonly filename: string; readonly size: number };
  readonly onRemove?: () => void;
}

export function FileChip({ file, onRemove }: FileChipProps) {
  return (
    <RemovableChip title={file.filename} onRemove={onRemove}>
      <Icon name="paperclip" />
      <span class="orvu-chip-label">{file.filename}</span>
      <span class="orvu-mail-hint">{formatBytes(file.size)}</span>
    </RemovableChip>
  );
}
