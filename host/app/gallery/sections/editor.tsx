import { formatButtons, stylerExtension } from '../../../../src/editor/format/FormatToolbar';
import { formatStateListener } from '../../../../src/editor/format/formatState';
import { livePreviewDecorations } from '../../../../src/editor/preview/livePreview';
import { Icon } from '../../../../src/shared/icons/Icon';
import { EditorSample } from '../EditorSample';
import { StillScreen } from '../StillScreen';
import type { GallerySection } from '../section';

export const editorSections: readonly GallerySection[] = [
  { title: 'In a note: folds', Samples: Folds },
  { title: 'Over selected text', Samples: Formats },
];

const preview = livePreviewDecorations({ path: 'Sample.md', resolve: (target) => target, onNavigate: () => {} });

const foldable = `Press the signs.

## Before the first frost
Cut back the raspberries, wrap the fig.

## A heading so long that it needs a second row
Lift the dahlias.

> [!tip]- Closed until someone opens it
> Finches feed on the seed heads until January.

> [!info]+ Open, with a title that fills its line to the end
> Ladybirds winter in the hollow stems.`;

function Folds() {
  return <EditorSample editable doc={foldable} extensions={preview} />;
}

const formatted = 'Select a few words **of this text** to format them.';
const formatting = [preview, formatStateListener(), stylerExtension({ enabled: () => true })];

function Formats() {
  return (
    <div class="gallery-stack">
      <StillScreen height={72}>
        <div class="orvu-styler" data-open="true" style={{ left: '12px', top: '12px' }}>
          {[...formatButtons, { id: 'link', label: 'Link', icon: 'link' }].map(({ id, label, icon }) => (
            <button type="button" key={id} class="orvu-styler-btn" aria-label={label} aria-pressed={id === 'bold'}>
              <Icon name={icon} />
            </button>
          ))}
        </div>
      </StillScreen>
      <EditorSample editable doc={formatted} extensions={formatting} />
    </div>
  );
}
