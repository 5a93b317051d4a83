/*
 * Shows icons at several sizes, from several families, as cropped pictures, and in the grid used
 * for choosing one. Apart from the grid, which remembers the chosen name, the samples are fixed
 * lists of names drawn by the one Icon component, which takes the family from the prefix of the
 * name.
 */
import { useState } from 'preact/hooks';
import { IconGrid } from '../../../../src/components/icons/IconGrid';
import { iconChoices } from '../../../../src/components/icons/iconChoices';
import { Icon } from '../../../../src/shared/icons/Icon';
import type { GallerySection } from '../section';

export const iconSections: readonly GallerySection[] = [
  { title: 'Icons: sizes', Samples: Sizes },
  { title: 'Icons: families', Samples: Families },
  { title: 'Icons: pictures', Samples: Pictures },
  { title: 'Icons: the grid to choose from', Samples: Grid },
];

function Sizes() {
  return (
    <div class="gallery-row">
      {[12, 16, 18, 20, 24, 32].map((size) => (
        <Icon key={size} name="leaf" size={size} />
      ))}
    </div>
  );
}

/**
 * A row is one family and a column is roughly one subject, so the fourth column compares four
 * bicycles. Keep the order the same when adding a name. The first name of a row is also the key of
 * that row.
 */
const familySamples = [
  ['folder', 'sprout', 'cooking-pot', 'bike', 'tent-tree', 'alert-circle'],
  ['tb:folder', 'tb:plant-2', 'tb:soup', 'tb:bike', 'tb:tent', 'tb:alert-circle'],
  ['ph:folder', 'ph:plant', 'ph:cooking-pot', 'ph:bicycle', 'ph:tent', 'ph:warning-circle'],
  ['emoji:📁', 'emoji:🌱', 'emoji:🍲', 'emoji:🚲', 'emoji:⛺', 'emoji:⚠️'],
] as const;

function Families() {
  return familySamples.map((names) => (
    <div key={names[0]} class="gallery-row">
      {names.map((name) => (
        <Icon key={name} name={name} size={24} />
      ))}
    </div>
  ));
}

/**
 * The same picture three times, with a different crop after the # sign. A span is inline and would
 * ignore width and height, hence display block. The crop string is the key and must not repeat.
 */
function Pictures() {
  const crops = ['0.5,0.5,1,1.5', '0.68,0.4,0.5,1.5', '0.2,0.8,0.3,1.5'];
  return (
    <div class="gallery-row">
      {crops.map((crop) => (
        <span key={crop} style={{ display: 'block', width: '44px', height: '44px', borderRadius: '10px' }}>
          <Icon name={`image:hills.svg#${crop}`} />
        </span>
      ))}
    </div>
  );
}

function Grid() {
  // Passed as a function so that the choices are built once on mounting. Picking an icon renders
  // the grid again, and a direct call would build the list each time.
  const [choices] = useState(() => iconChoices('lu'));
  const [selected, setSelected] = useState('airplay');
  // The cursor stays at 0 and columns is a literal in the shape of a ref, because only the
  // selection is live in this sample.
  return (
    <div class="orvu-icon-body" style={{ height: '220px' }}>
      <IconGrid choices={choices} selected={selected} cursor={0} columns={{ current: 1 }} onPick={setSelected} />
    </div>
  );
}
