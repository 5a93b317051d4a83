import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { fileUrl } from '../../bridge/fileUrl';
import { TextButton } from '../../shared/controls/TextButton';
import { formatDuration } from '../../shared/dates/clockTexts';
import { Icon } from '../../shared/icons/Icon';
import { baseName } from '../../shared/pathParts';
import { CannotDecodePage } from './CannotDecodePage';
import { dragToPan } from './dragToPan';
import { mediaInfo } from './mediaInfo';

export type MediaSurface = 'image' | 'audio' | 'video';

const zoomSteps = [
  { id: 'fit', value: null, label: 'Fit' },
  { id: '100', value: 1, label: '100%' },
  { id: '200', value: 2, label: '200%' },
] as const;

/** Null fits the picture into the stage. */
type Zoom = (typeof zoomSteps)[number]['value'];

interface ShownProps {
  readonly path: string;
  readonly onError: () => void;
}

const shownAs = { image: Picture, audio: Sound, video: Film };

/** One picture, sound or film in the whole pane. */
export function MediaView({ path, surface }: { readonly path: string; readonly surface: MediaSurface }) {
  const [failedPath, setFailedPath] = useState<string | null>(null);
  const [zoom, setZoom] = useState<Zoom>(null);
  // A file gets a new try whenever it is come back to.
  if (failedPath !== null && failedPath !== path) setFailedPath(null);
  const Shown = shownAs[surface];
  const stage = useRef<HTMLDivElement>(null);
  // A larger picture opens at its middle, not in a corner.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another zoom gives the stage another size
  useLayoutEffect(() => {
    const { scrollWidth = 0, clientWidth = 0, scrollHeight = 0, clientHeight = 0 } = stage.current ?? {};
    stage.current?.scrollTo((scrollWidth - clientWidth) / 2, (scrollHeight - clientHeight) / 2);
  }, [zoom]);
  const pans = surface === 'image' && zoom !== null;
  return (
    <div class="orvu-leaf orvu-media" data-kind={surface}>
      {failedPath === path ? (
        <CannotDecodePage path={path} />
      ) : (
        <>
          {surface === 'image' && <ZoomBar path={path} zoom={zoom} onZoom={setZoom} />}
          <div
            ref={stage}
            class="orvu-media-stage"
            data-zoom={zoom ?? 'fit'}
            onPointerDown={(event) => pans && dragToPan(event.currentTarget, event)}
          >
            <Shown path={path} onError={() => setFailedPath(path)} />
          </div>
        </>
      )}
    </div>
  );
}

interface ZoomBarProps {
  readonly path: string;
  readonly zoom: Zoom;
  readonly onZoom: (zoom: Zoom) => void;
}

function ZoomBar({ path, zoom, onZoom }: ZoomBarProps) {
  const facts = mediaInfo(path);
  return (
    <div class="orvu-media-bar">
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame and a legend of its own */}
      <div class="orvu-artifact-seg" role="group" aria-label="Image zoom">
        {zoomSteps.map(({ id, value, label }) => (
          <TextButton
            key={id}
            label={label}
            mods="mod-ghost mod-pad"
            title={label}
            pressed={value === zoom}
            onClick={() => onZoom(value)}
          />
        ))}
      </div>
      {facts && <span class="orvu-media-facts orvu-tnum">{`${facts.w} × ${facts.h}`}</span>}
    </div>
  );
}

function Picture({ path, onError }: ShownProps) {
  return <img class="orvu-media-image" src={fileUrl(path)} alt={baseName(path)} draggable={false} onError={onError} />;
}

function Sound({ path, onError }: ShownProps) {
  const seconds = mediaInfo(path)?.seconds ?? null;
  return (
    <div class="orvu-media-audio">
      <Icon name="music" size={32} />
      <p class="orvu-media-name" dir="auto">
        {baseName(path)}
      </p>
      <p class="orvu-media-sub orvu-tnum">{seconds !== null && formatDuration(seconds)}</p>
      {/* biome-ignore lint/a11y/useMediaCaption: a file of the vault brings no captions */}
      <audio controls preload="metadata" src={fileUrl(path)} onError={onError} />
    </div>
  );
}

function Film({ path, onError }: ShownProps) {
  return (
    // biome-ignore lint/a11y/useMediaCaption: a file of the vault brings no captions
    <video class="orvu-media-video" controls preload="metadata" playsInline src={fileUrl(path)} onError={onError} />
  );
}
