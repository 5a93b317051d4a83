/*
 * Lays out ten cards by hand on a still board: eight shapes, then a dashed card and a selected one
 * with a file chip each. Shape, colour and place are all looked up by the same index, so
 * reordering `shapes` changes which colour a shape wears.
 */
import type { CanvasNodeRecord } from '../../../../src/bridge/records/boards';
import { boxStyle } from '../../../../src/canvas/board/boxStyle';
import { colorAttrs, presetHues } from '../../../../src/canvas/boardColours';
import { CardFileChip } from '../../../../src/canvas/cards/CardFileChip';
import { StillScreen } from '../samples';
import type { GallerySection } from '../section';

const shapes = [
  'rectangle',
  'pill',
  'diamond',
  'parallelogram',
  'circle',
  'predefined-process',
  'document',
  'database',
];
/**
 * The first card has no colour, the next ones take the presets, and a free hex colour follows
 * them.
 */
const colours: readonly CanvasNodeRecord['color'][] = [undefined, ...Object.keys(presetHues), '#4a7'];

/**
 * Two columns with gaps of 16: index 3 lands at x 184, y 108. Index 9 ends at 396 + 80 = 476,
 * which fits the screen height of 492.
 */
const placeOf = (index: number) =>
  boxStyle({ x: 12 + (index % 2) * 172, y: 12 + Math.floor(index / 2) * 96, width: 156, height: 80 });

function Cards() {
  return (
    <StillScreen height={492}>
      <div class="orvu-canvas" data-zoom-band="full">
        <div class="orvu-canvas-world" style={{ '--z': 1, '--z-items': 1 }}>
          <div class="orvu-canvas-nodes">
            {shapes.map((shape, index) => {
              // `style` is taken out so that it can be merged with the place; spread with the
              // rest, it would be overwritten.
              const { style, ...colour } = colorAttrs(colours[index]);
              return (
                <div
                  key={shape}
                  class="orvu-canvas-card"
                  data-shape={shape}
                  {...colour}
                  style={{ ...style, ...placeOf(index) }}
                >
                  <div class="orvu-canvas-card-title">{shape}</div>
                </div>
              );
            })}
            <div class="orvu-canvas-card" data-border="dashed" style={placeOf(8)}>
              <CardFileChip path="Seeds.zip" />
            </div>
            <div class="orvu-canvas-card" data-selected="" style={placeOf(9)}>
              <CardFileChip path="Ideas.canvas" />
            </div>
          </div>
        </div>
      </div>
    </StillScreen>
  );
}

export const boardSections: readonly GallerySection[] = [{ title: 'Cards of a board', Samples: Cards }];
