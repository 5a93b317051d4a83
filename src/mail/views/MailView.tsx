/*
 * Lays out the conversation list and the reader of one leaf. The measured width and the reading
 * pane preference decide whether the two stand side by side; otherwise an open thread covers the
 * list, which stays mounted beneath it. The open thread is kept per leaf outside this component,
 * and closing the reader sets it to null.
 */
import type { RefObject } from 'preact';
import { useCallback, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { takeLostFocus } from '../../shared/focus';
import { useInnerBack } from '../../shared/innerBack';
import { preferences } from '../../state/settings/preferences';
import { workspaceState } from '../../state/workspaceState';
import { MailList } from '../list/MailList';
import { mailOpenThread, setMailOpenThread } from '../list/mailSelection';
import { ThreadReaderFor } from '../reader/ThreadReader';
import { type MailHeaderProps, MailListHeader, type MailViewProps, useChipView } from './MailHeader';
import { MailSplitGrip } from './MailSplitGrip';
import { RunnerNotice } from './RunnerNotice';

/**
 * In pixels of the view's own box, not of the window: 760 splits, 759 doesn't.
 */
const splitFromWidth = 760;

function useIsWide(view: RefObject<HTMLElement | null>): boolean {
  // A first guess only: the layout effect measures right after mounting, before the browser
  // paints.
  const [isWide, setWide] = useState(true);
  useLayoutEffect(() => {
    const element = view.current;
    if (!element) return;
    const measure = () => setWide(element.offsetWidth >= splitFromWidth);
    measure();
    // Another layout resizes the list, whose observer may not be told twice in one frame.
    let frame = 0;
    const observer = new ResizeObserver(() => {
      frame = requestAnimationFrame(measure);
    });
    observer.observe(element);
    // The pending frame is cancelled too, or it could still set state after the view is gone.
    return () => {
      observer.disconnect();
      cancelAnimationFrame(frame);
    };
  }, [view]);
  return isWide;
}

/** A list with the reader beside it or, where there is no room, over it. A covered list stays as it was left. */
export function MailView(props: MailViewProps & Pick<MailHeaderProps, 'onLeaveSearch'>) {
  const { leafId, view, account, onLeaveSearch } = props;
  const root = useRef<HTMLDivElement>(null);
  // Both must hold: a view 900 wide with another preference still shows the reader over the list.
  const split = useIsWide(root) && preferences.value.mailReadingPane === 'right';
  // Read once on mounting. A drag then changes this state alone, and the grip stores the width
  // when it is let go.
  const [listWidth, setListWidth] = useState(() => workspaceState().mailListWidth);
  const { chip } = useChipView(view, account);
  const thread = mailOpenThread(leafId);
  const closeReader = useCallback(() => setMailOpenThread(leafId, null), [leafId]);
  const isCovered = !split && thread !== null;
  // A covering reader comes first: going back closes it, and leaves the search only once the list
  // is in sight again.
  useInnerBack(isCovered ? closeReader : onLeaveSearch);
  // The work is in the cleanup, which runs when the list is uncovered or the view unmounts.
  // `focusVisible` is read while the list is being covered, but `row` is called only in the
  // cleanup, so it finds the row that is the tab stop by then.
  useLayoutEffect(() => {
    if (!isCovered) return;
    const focusVisible = document.activeElement?.matches(':focus-visible') ?? false;
    const row = () => root.current?.querySelector<HTMLElement>('.orvu-mail-row[tabindex="0"]');
    return () => takeLostFocus(row(), { focusVisible });
  }, [isCovered]);
  return (
    <div
      ref={root}
      class={`orvu-mail-view ${split ? 'mod-split' : 'mod-single'}`}
      style={{ '--orvu-mail-list-w': `${listWidth}px` }}
    >
      <div class={classNames('orvu-mail-list-pane', isCovered && 'is-covered')}>
        <MailListHeader {...props} chips />
        <RunnerNotice />
        <MailList key={`${view}\n${account}`} {...props} split={split} chip={chip !== 'all'} />
      </div>
      {split && <MailSplitGrip width={listWidth} onWidth={setListWidth} />}
      {split && thread === null && <p class="orvu-mail-noselect">Select a conversation</p>}
      {thread !== null && (
        <ThreadReaderFor
          leafId={leafId}
          thread={thread}
          onBack={isCovered ? closeReader : undefined}
          onGone={closeReader}
        />
      )}
    </div>
  );
}
