import { openNote } from '../../state/navigate';

interface CopyLinkProps {
  readonly path: string;
  readonly onOpen?: () => void;
}

/** Names the copy that holds a version of a file, in the middle of a sentence, and opens it. */
export function CopyLink({ path, onOpen }: CopyLinkProps) {
  const open = () => {
    onOpen?.();
    openNote(path, { newTab: true });
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a button can't break over lines as a path in a sentence does
    <code
      class="orvu-path"
      // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: the same
      role="button"
      tabIndex={0}
      title={`Open ${path}`}
      onClick={open}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' && event.key !== ' ') return;
        event.preventDefault();
        open();
      }}
    >
      {path}
    </code>
  );
}
