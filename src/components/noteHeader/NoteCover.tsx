import { useRef } from 'preact/hooks';
import { usePointerDrag } from '../../shared/usePointerDrag';
import { clampCoverY, iconAndCover, setCoverPosition } from '../../state/explorer/pageIcons';
import { imageUrl } from '../../state/thumbnails';

/** A finger that moves sooner than this scrolls the page, as it does anywhere else. */
const holdMs = 250;

/** The picture across the top of a page. Dragging it chooses which part of it is seen. */
export function NoteCover({ path, isDir }: { readonly path: string; readonly isDir: boolean }) {
  const banner = useRef<HTMLDivElement>(null);
  /** Null once the press has turned out to be the start of scrolling. */
  const pressedAt = useRef<number | null>(null);
  const { cover, coverY } = iconAndCover(path, isDir);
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
      <img src={imageUrl(cover)} alt="" draggable={false} />
    </div>
  );
}
