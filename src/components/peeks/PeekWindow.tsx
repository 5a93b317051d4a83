/*
 * Renders one peek from its record and keeps no position or size of its own. Dragging the bar or
 * the grip calls the state functions with the peek's id, and the new numbers come back through the
 * `peek` prop. A note's editor is mounted by hand into a div and reports unsaved text to the same
 * record, from which the bar draws its dot.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { stripNoteExtension } from '../../bridge/noteNames';
import { mountNoteEditor } from '../../editor/noteEditor/mountNoteEditor';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { IconButton } from '../../shared/controls/IconButton';
import { Icon } from '../../shared/icons/Icon';
import { heldKeys } from '../../shared/keyboard';
import { baseName } from '../../shared/pathParts';
import { urlHost } from '../../shared/text/webAddress';
import { usePointerDrag } from '../../shared/usePointerDrag';
import { enterPeek, leavePeek } from '../../state/peeks/hoverPeeks';
import {
  closePeek,
  movePeek,
  openPeekAsPane,
  type Peek,
  resizePeek,
  setPeekCollapsed,
  setPeekDirty,
  setPeekPinned,
} from '../../state/peeks/peeks';
import { preferences } from '../../state/settings/preferences';
import { WebLinkCard } from './WebLinkCard';

const glyphSize = 13;

/**
 * A press may land on something inside a button, so ancestors count too. `Element` also admits SVG
 * nodes, which `HTMLElement` would not.
 */
function isOnButton({ target }: Event): boolean {
  return target instanceof Element && target.closest('button') !== null;
}

function PeekBar({ peek: { id, kind, target, x, y, pinned, collapsed, dirty } }: { readonly peek: Peek }) {
  const drag = usePointerDrag((press) => {
    if (isOnButton(press)) return null;
    press.preventDefault();
    const { classList } = document.documentElement;
    classList.add('is-grabbing');
    // `x` and `y` stay as they were when the drag began, so `dx` and `dy` have to be totals since
    // the press: from x 100, offsets of 10 and then 30 give 110 and then 130.
    return { move: (dx, dy) => movePeek(id, x + dx, y + dy), end: () => classList.remove('is-grabbing') };
  });
  // Also serves a double click on the bar, which leaves out the buttons: two quick clicks on
  // Collapse would otherwise toggle a third time.
  const toggleCollapsed = () => setPeekCollapsed(id, !collapsed);
  const openAsPane = (event: MouseEvent) => openPeekAsPane(id, heldKeys(event));
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: a shortcut for the button that collapses
    <div class="orvu-peek-bar" onDblClick={(event) => isOnButton(event) || toggleCollapsed()} {...drag}>
      <Icon name={kind === 'note' ? 'file-text' : 'globe'} size={glyphSize} />
      <span class="orvu-peek-title" dir="auto">
        {kind === 'note' ? stripNoteExtension(baseName(target)) : urlHost(target)}
      </span>
      {dirty && <span class="orvu-peek-dot" role="img" aria-label="Unsaved" />}
      <span class="orvu-peek-spacer" />
      <IconButton
        icon={pinned ? 'pin-off' : 'pin'}
        label={pinned ? 'Unpin' : 'Pin'}
        size={glyphSize}
        pressed={pinned}
        onClick={() => setPeekPinned(id, !pinned)}
      />
      <IconButton
        icon="chevron-down"
        label={collapsed ? 'Expand' : 'Collapse'}
        size={glyphSize}
        onClick={toggleCollapsed}
      />
      <IconButton icon="maximize-2" label="Open as pane" size={glyphSize} onClick={openAsPane} />
      <IconButton icon="x" label="Close" size={glyphSize} onClick={() => closePeek(id)} />
    </div>
  );
}

function PeekNote({ id, path }: { readonly id: string; readonly path: string }) {
  const body = useRef<HTMLDivElement>(null);
  // PeekWindow keys this component by its path, so another target starts from false again.
  const [isUnreadable, setUnreadable] = useState(false);
  const editable = preferences.value.hoverEditable;
  useLayoutEffect(() => {
    const element = body.current;
    if (!element) return;
    const dispose = mountNoteEditor(element, path, editable, (dirty) => setPeekDirty(id, dirty));
    // No dispose function means that nothing was mounted; the notice then takes the place of the
    // div.
    setUnreadable(!dispose);
    return () => {
      dispose?.();
      // A change of `hoverEditable` runs the effect again on the same div, so it is emptied before
      // the next editor goes in.
      element.replaceChildren();
    };
  }, [id, path, editable]);
  if (isUnreadable)
    return <NoticeBlock icon="file-x" title="Nothing to show" body="This file can't be read as a note." />;
  return <div ref={body} class="orvu-peek-body orvu-scroll" />;
}

/** One floating window: a note in a whole editor, or the card of a web address. */
export function PeekWindow({ peek }: { readonly peek: Peek }) {
  const { id, kind, target, x, y, w, h, collapsed } = peek;
  const resize = usePointerDrag(() => ({ move: (dx, dy) => resizePeek(id, w + dx, h + dy) }));
  // Collapsing unmounts the body, which disposes of a note's editor; expanding mounts a new one.
  // The peek keeps `h` meanwhile, so the earlier height returns.
  return (
    // Mouse events, not pointer events: a finger "leaves" whenever it lifts or begins to scroll.
    // biome-ignore lint/a11y/noStaticElementInteractions: hovering only keeps the window open
    <div
      class="orvu-peek"
      data-peek={id}
      data-collapsed={String(collapsed)}
      style={{ left: `${x}px`, top: `${y}px`, inlineSize: `${w}px`, blockSize: collapsed ? undefined : `${h}px` }}
      onMouseEnter={() => enterPeek(id)}
      onMouseLeave={() => leavePeek(id)}
    >
      <PeekBar peek={peek} />
      {!collapsed && (
        <>
          {kind === 'note' ? <PeekNote key={target} id={id} path={target} /> : <WebLinkCard url={target} />}
          <div class="orvu-peek-grip" {...resize} />
        </>
      )}
    </div>
  );
}
