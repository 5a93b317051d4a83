import type { ComponentChildren } from 'preact';
import { classNames } from '../../shared/classNames';
import { keepFocus } from '../../shared/focus';
import { Icon } from '../../shared/icons/Icon';
import { formatBytes } from '../../shared/text/countTexts';
import { withoutDirectionMarks } from '../../shared/text/directionMarks';

interface RemovableChipProps {
  /** What it stands for. */
  readonly name: string;
  readonly title: string;
  readonly mods?: string;
  readonly onRemove: (() => void) | undefined;
  readonly children: ComponentChildren;
}

/** A recipient or a file of a draft. */
export function RemovableChip({ name, title, mods, onRemove, children }: RemovableChipProps) {
  return (
    <span class={classNames('orvu-chip orvu-mail-chip', mods)} title={title}>
      {children}
      {onRemove && (
        <button
          type="button"
          class="orvu-chip-remove"
          aria-label={`Remove ${name}`}
          onMouseDown={keepFocus}
          onClick={onRemove}
        >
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
    <RemovableChip name={file.filename} title={file.filename} onRemove={onRemove}>
      <Icon name="paperclip" />
      <span class="orvu-chip-label">{withoutDirectionMarks(file.filename)}</span>
      <span class="orvu-mail-hint">{formatBytes(file.size)}</span>
    </RemovableChip>
  );
}
