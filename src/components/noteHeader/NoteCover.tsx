import { computed, signal } from '@preact/signals';
import type { TargetedEvent } from 'preact';
import { useRef } from 'preact/hooks';
import { filePathSet } from '../../bridge/vaultTree';
import { usePointerDrag } from '../../shared/usePointerDrag';
import { clampCoverY, iconAndCover, setCoverPosition } from '../../state/explorer/pageIcons';
import { isGone } from '../../state/files/RenameDetector';
import { imageUrl } from '../../state/thumbnails';

/** A finger that moves sooner than this scrolls the page, as it does anywhere else. */
const holdMs = 250;

/** Covers whose files are gone, until files come or go: one may be back then. */
const missingCovers = computed(() => {
  filePathSet.value;
  return signal<ReadonlySet<string>>(new Set());
});

/** The picture that a page wears; null without one, and where its file is missing. */
export function shownCover(path: string, isDir: boolean): string | null {
  const { cover } = iconAndCover(path, isDir);
  return cover !== null && missingCovers.value.value.has(cover) ? null : cover;
}

/** The picture across the top of a page. Dragging it chooses which part of it is seen. */
export function NoteCover({ path, isDir }: { readonly path: string; readonly isDir: boolean }) {
  const banner = useRef<HTMLDivElement>(null);
  /** Null once the press has turned out to be the start of scrolling. */
  const pressedAt = useRef<number | null>(null);
  const { coverY } = iconAndCover(path, isDir);
  const cover = shownCover(path, isDir);
  const drag = usePointerDrag(({ timeStamp }) => {
    const height = banner.current?.offsetHeight || 1;
    const show = (shown: number) => banner.current?.style.setProperty('--cover-y', `${shown}%`);
    let y = coverY;
    pressedAt.current = timeStamp;
    return {
      move(_, dy) {
        y = clampCoverY(coverY - (dy / height) * 100);
        show(y);
      },
      end: () => (pressedAt.current === null ? show(coverY) : setCoverPosition(path, isDir, y)),
    };
  });
  if (cover === null) return null;
  const onError = ({ currentTarget }: TargetedEvent<HTMLImageElement>) => {
    const missing = missingCovers.peek();
    if (isGone(cover)) missing.value = new Set([...missing.peek(), cover]);
    else currentTarget.hidden = true;
  };

  return (
    <div
      ref={banner}
      class="orvu-note-cover"
      title="Drag to reposition"
      style={{ '--cover-y': `${coverY}%` }}
      {...drag}
      onPointerCancel={(event) => {
        pressedAt.current = null;
        drag.onPointerCancel(event);
      }}
      onTouchMove={(event) => {
        if (pressedAt.current !== null && event.timeStamp - pressedAt.current > holdMs) event.preventDefault();
      }}
    >
      <img key={cover} src={imageUrl(cover)} alt="" draggable={false} onError={onError} />
    </div>
  );
}
