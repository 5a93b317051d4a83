import type { ComponentChildren } from 'preact';
import { openNote } from '../../state/navigate';

interface RowLinkProps {
  readonly path: string;
  readonly class?: string;
  readonly hue?: number;
  readonly children: ComponentChildren;
  /** Makes it draggable. */
  readonly onDragStart?: ((event: DragEvent) => void) | undefined;
  readonly onDragEnd?: (() => void) | undefined;
  readonly onContextMenu?: ((event: MouseEvent) => void) | undefined;
}

/** Opens a note when pressed. One may stand in another: the inner one takes the press. */
export function RowLink({ path, class: className = 'orvu-base-link', hue, children, ...handlers }: RowLinkProps) {
  const open = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
    openNote(path);
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button may not hold another
    <span
      role="button"
      tabIndex={0}
      class={className}
      title={path}
      data-hued={hue === undefined ? undefined : ''}
      style={hue === undefined ? undefined : { '--h': hue }}
      draggable={handlers.onDragStart && true}
      {...handlers}
      onClick={open}
      onKeyDown={(event) => {
        if (event.key === 'Enter' || event.key === ' ') open(event);
      }}
    >
      {children}
    </span>
  );
}
