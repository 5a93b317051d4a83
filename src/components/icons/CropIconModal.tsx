/*
 * Lets the user frame a picture in a square and stores that frame as the vault's icon. Keys, wheel
 * and drag each yield a function from the old crop to a new one, which the modal applies and
 * clamps, while the slider sets the side directly. The crop lives in the modal's state and feeds
 * stage, slider and previews alike. Nothing is stored before Save.
 */
import { useRef, useState } from 'preact/hooks';
import { rangeFillStyle } from '../../shared/controls/RangeSetting';
import { TextButton } from '../../shared/controls/TextButton';
import { Modal } from '../../shared/dialog/Modal';
import { IconImage } from '../../shared/icons/Icon';
import { iconImageUrl } from '../../shared/icons/iconCatalogue';
import { clampCrop, cropStyle, type ImageCrop } from '../../shared/icons/iconValue';
import { usePointerDrag } from '../../shared/usePointerDrag';
import { centredCrop, closeIconCrop, setVaultIconImage, uploadVaultIcon } from '../../state/explorer/vaultIcon';

/** The sizes that the vault's icon is drawn at. */
const previewSizes = [20, 32, 64];
/**
 * For the keys only. Each press scales the side, so that 0.5 becomes 0.475 with plus and 0.525
 * with minus.
 */
const zoomStep = 0.05;
/** The slider's value and the crop's side add up to this, so that to the right is closer. */
const zoomSum = 1.05;

/**
 * A function rather than a finished crop, so that quick changes in a row each build on the one
 * before.
 */
type CropChange = (crop: ImageCrop) => ImageCrop;

/** Moves the square over the picture, by fractions of its own side. */
function pan(dx: number, dy: number): CropChange {
  // The division and the product turn one step into fractions of the picture's width and height.
  // With s 0.5 and a 2, a step of 0.1 adds 0.025 to cx but 0.05 to cy, which is the same distance
  // on a picture twice as wide as high.
  return ({ cx, cy, s, a }) => ({ cx: cx + (dx * s) / Math.max(a, 1), cy: cy + dy * s * Math.min(a, 1), s, a });
}

function zoom(factor: number): CropChange {
  // A factor below 1 makes the square smaller, which brings the picture closer. The result may
  // leave the allowed range until `change` clamps it.
  return (crop) => ({ ...crop, s: crop.s * factor });
}

const keyChanges: Readonly<Record<string, (step: number) => CropChange>> = {
  ArrowLeft: (step) => pan(-step, 0),
  ArrowRight: (step) => pan(step, 0),
  ArrowUp: (step) => pan(0, -step),
  ArrowDown: (step) => pan(0, step),
  '+': () => zoom(1 - zoomStep),
  '=': () => zoom(1 - zoomStep),
  '-': () => zoom(1 + zoomStep),
};

interface CropStageProps {
  readonly file: string;
  readonly crop: ImageCrop;
  readonly onChange: (change: CropChange) => void;
}

function CropStage({ file, crop, onChange }: CropStageProps) {
  const stage = useRef<HTMLDivElement>(null);
  const drag = usePointerDrag(() => {
    // The fallback also covers a stage that measures 0, since the moves are divided by this side.
    const side = Math.min(stage.current?.clientWidth ?? 0, stage.current?.clientHeight ?? 0) || 320;
    // The moves count from the start of the drag, so the last one is kept to get the step between
    // two of them.
    let last = { x: 0, y: 0 };
    return {
      move(x, y) {
        onChange(pan((x - last.x) / side, (y - last.y) / side));
        last = { x, y };
      },
    };
  });
  const onKeyDown = (event: KeyboardEvent) => {
    // Shift makes the arrow steps ten times as long. The zoom keys ignore the step.
    const change = keyChanges[event.key]?.(event.shiftKey ? 0.1 : 0.01);
    // Other keys, such as Tab, keep their usual effect.
    if (!change) return;
    event.preventDefault();
    event.stopPropagation();
    onChange(change);
  };
  const onWheel = (event: WheelEvent) => {
    event.preventDefault();
    // As a power, many small turns of the wheel zoom as far as one large turn of the same sum. A
    // delta of 100 makes the side about 1.16 times as long, and -100 undoes that.
    onChange(zoom(1.0015 ** event.deltaY));
  };
  return (
    <div
      ref={stage}
      class="orvu-crop-stage"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the arrow keys move the crop
      tabIndex={0}
      role="application"
      aria-label="Drag to reposition, scroll to zoom"
      onKeyDown={onKeyDown}
      onWheel={onWheel}
      {...drag}
    >
      <img src={iconImageUrl(file)} alt="" draggable={false} style={cropStyle(crop)} />
    </div>
  );
}

/** Frames a picture of the icon folder in a square, and makes that the vault's icon. */
export function CropIconModal({ file, initial }: { readonly file: string; readonly initial: ImageCrop }) {
  // `initial` counts on the first render only. The host keys the dialog by file, so another
  // picture starts with its own crop.
  const [crop, setCrop] = useState(initial);
  const change = (changed: CropChange) => setCrop((before) => clampCrop(changed(before)));
  const replace = () => {
    // What was framed here is dropped, and the dialog doesn't wait for the upload.
    closeIconCrop();
    void uploadVaultIcon();
  };
  const save = () => {
    setVaultIconImage(file, crop);
    closeIconCrop();
  };
  const foot = (
    <>
      <TextButton label="Replace image…" icon="image" mods="mod-ghost" large onClick={replace} />
      <TextButton label="Reset" mods="mod-ghost" large onClick={() => setCrop(centredCrop(crop.a))} />
      <TextButton label="Cancel" mods="mod-secondary" large onClick={closeIconCrop} />
      <TextButton label="Save" mods="mod-primary" large onClick={save} />
    </>
  );
  return (
    <Modal title="Crop icon" onClose={closeIconCrop} foot={foot}>
      <div class="orvu-crop">
        <CropStage file={file} crop={crop} onChange={change} />
        <label class="orvu-crop-zoom">
          Zoom
          <input
            type="range"
            class="orvu-range"
            min={0.05}
            max={1}
            step={0.01}
            value={zoomSum - crop.s}
            style={rangeFillStyle(zoomSum - crop.s, 0.05, 1)}
            onInput={({ currentTarget }) => setCrop(clampCrop({ ...crop, s: zoomSum - currentTarget.valueAsNumber }))}
          />
        </label>
        <div class="orvu-crop-previews">
          {previewSizes.map((size) => (
            <span key={size} class="orvu-crop-preview" style={{ '--orvu-crop-size': `${size}px` }}>
              <IconImage value={{ kind: 'image', file, crop }} />
            </span>
          ))}
          <span class="orvu-crop-hint">Drag to reposition · scroll to zoom</span>
        </div>
      </div>
    </Modal>
  );
}
