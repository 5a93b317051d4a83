import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { FailureText } from './FailureText';

interface ReadErrorProps {
  /** The host's text. */
  readonly failure: string;
  /** Whether it stands in the page of a note, or in place of the whole screen. */
  readonly inNote?: boolean;
  readonly onRetry: () => void;
}

/** Stands where the text of a file would be. */
export function ReadError({ failure, inNote = false, onRetry }: ReadErrorProps) {
  if (failure.includes('not valid UTF-8')) {
    return (
      <NoticeBlock
        icon="file-x"
        title="Not a text file"
        body="These bytes are not UTF-8 text, so there is nothing to edit."
      />
    );
  }
  const reason = <FailureText text={failure} />;
  const again = (
    <button type="button" class="orvu-btn" onClick={onRetry}>
      Try again
    </button>
  );
  if (!inNote) {
    return <NoticeBlock icon="triangle-alert" title="Could not open this file" body={reason} actions={again} />;
  }
  return (
    <div class="orvu-note-failure">
      <p class="orvu-props-diag">{reason}</p>
      {again}
    </div>
  );
}
