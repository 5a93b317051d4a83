import { useRef } from 'preact/hooks';

/** A finger takes as long to notice that something else lies under it. */
const noticeMs = 400;

/**
 * An `onClickCapture` for a list from which mails are sent. Rows come and go by themselves, and one that is sent leaves: a
 * tap that was on its way, or the second half of a double tap, would send a mail that nobody chose.
 */
export function useMovedRowsGuard(rows: readonly { readonly key: string }[]): (click: MouseEvent) => void {
  const keys = rows.map(({ key }) => key).join(' ');
  const shown = useRef({ keys, since: Number.NEGATIVE_INFINITY });
  if (shown.current.keys !== keys) shown.current = { keys, since: performance.now() };
  return (click) => {
    // A click by a key has no place.
    if (click.detail > 0 && click.timeStamp - shown.current.since < noticeMs) click.stopPropagation();
  };
}
