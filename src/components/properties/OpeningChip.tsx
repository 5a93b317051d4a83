import type { ComponentChildren } from 'preact';

interface OpeningChipProps {
  readonly title: string;
  readonly onOpen: () => void;
  readonly children: ComponentChildren;
}

/** A chip that leads somewhere. A button inside it keeps its own clicks and keys. */
export function OpeningChip({ title, onOpen, children }: OpeningChipProps) {
  const isOwn = ({ target }: Event) => !(target instanceof Element && target.closest('button'));
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button can't hold another
    <span
      class="orvu-chip"
      role="button"
      tabIndex={0}
      title={title}
      onClick={(event) => isOwn(event) && onOpen()}
      onKeyDown={(event) => {
        if (!isOwn(event) || (event.key !== 'Enter' && event.key !== ' ')) return;
        event.preventDefault();
        onOpen();
      }}
    >
      {children}
    </span>
  );
}
