/*
 * Turns the text of a failed read into one of two notices, and offers another try in only one of
 * them.
 */
import { isNotText } from '../../bridge/hostErrors';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { TextButton } from '../../shared/controls/TextButton';
import { FailureText } from './FailureText';

interface ReadErrorProps {
  /** The host's text. */
  readonly failure: string;
  readonly onRetry: () => void;
}

/** Stands where the text of a file would be. */
export function ReadError({ failure, onRetry }: ReadErrorProps) {
  // Comes first because the general notice below would fit this failure too. This branch has no
  // button, so `onRetry` is not used here.
  if (isNotText(failure)) {
    return (
      <NoticeBlock
        icon="file-x"
        title="Not a text file"
        body="These bytes are not UTF-8 text, so there is nothing to edit."
      />
    );
  }
  // A leading kind in the failure stays in the page, but in a hidden element.
  return (
    <NoticeBlock
      icon="triangle-alert"
      title="Could not open this file"
      body={<FailureText text={failure} />}
      actions={<TextButton label="Try again" large onClick={onRetry} />}
    />
  );
}
