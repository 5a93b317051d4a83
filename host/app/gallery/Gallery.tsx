import { useLayoutEffect, useState } from 'preact/hooks';
import { IconButton } from '../../../src/shared/controls/IconButton';
import { SegmentedButtons } from '../../../src/shared/controls/SegmentedButtons';
import { gallerySections } from './sections';

/** Every component of the interface in its states, in columns as wide as a phone. */
export function Gallery() {
  return (
    <div class="orvu-embed-leaf">
      <div class="orvu-scroll">
        <ViewBar />
        <div class="gallery-columns">
          {gallerySections.map(({ title, Samples }) => (
            <section key={title} class="gallery-section">
              <h2>{title}</h2>
              <Samples />
            </section>
          ))}
        </div>
      </div>
    </div>
  );
}

const themes = [
  { id: 'light', label: 'Light' },
  { id: 'dark', label: 'Dark' },
] as const;

type Theme = (typeof themes)[number]['id'];

function systemTheme(): Theme {
  return matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light';
}

/** What every sample has to bear: both themes, both directions of writing, any accent. */
function ViewBar() {
  const [theme, setTheme] = useState<Theme>(systemTheme);
  const [rightToLeft, setRightToLeft] = useState(false);
  const [hue, setHue] = useState(25);

  useLayoutEffect(() => {
    const { documentElement: root } = document;
    root.dataset.theme = theme;
    root.dir = rightToLeft ? 'rtl' : 'ltr';
    root.style.setProperty('--orvu-accent-h', String(hue));
  }, [theme, rightToLeft, hue]);

  return (
    <header class="orvu-bar gallery-bar">
      <h1 class="gallery-title">Gallery</h1>
      <input
        class="orvu-range gallery-hue"
        type="range"
        max={359}
        value={hue}
        aria-label="Accent hue"
        style={{ '--orvu-range-fill': hue / 359 }}
        onInput={(event) => setHue(event.currentTarget.valueAsNumber)}
      />
      <IconButton
        icon="text-align-end"
        label="Right to left"
        pressed={rightToLeft}
        onClick={() => setRightToLeft(!rightToLeft)}
      />
      <SegmentedButtons label="Theme" value={theme} options={themes} onPick={setTheme} />
    </header>
  );
}
