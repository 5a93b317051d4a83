/*
 * Shows the samples of each section under its title, below a bar that changes how they all look.
 * The bar keeps its four settings as its own state and writes them to the root element of the
 * document. So they reach the samples through CSS, without props, and overlays outside this tree
 * as well.
 */
import { useLayoutEffect, useState } from 'preact/hooks';
import { IconButton } from '../../../src/shared/controls/IconButton';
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

/** What every sample has to bear: both themes, both directions of writing, large type, any accent. */
function ViewBar() {
  // The system is asked once, for the first state. After that only the button changes the theme.
  const [isDark, setDark] = useState(() => matchMedia('(prefers-color-scheme: dark)').matches);
  const [isRightToLeft, setRightToLeft] = useState(false);
  const [isLarge, setLarge] = useState(false);
  const [hue, setHue] = useState(25);

  // A layout effect runs before the browser paints, so the first picture already has the chosen
  // theme and direction. Each change writes all of the settings again, which does no harm.
  useLayoutEffect(() => {
    const { documentElement: root } = document;
    root.dataset.theme = isDark ? 'dark' : 'light';
    root.dir = isRightToLeft ? 'rtl' : 'ltr';
    root.style.setProperty('--orvu-ui-zoom', isLarge ? '1.4' : '1');
    root.style.setProperty('--orvu-accent-h', String(hue));
  }, [isDark, isRightToLeft, isLarge, hue]);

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
      <IconButton icon="a-large-small" label="Large type" pressed={isLarge} onClick={() => setLarge(!isLarge)} />
      <IconButton
        icon="text-align-end"
        label="Right to left"
        pressed={isRightToLeft}
        onClick={() => setRightToLeft(!isRightToLeft)}
      />
      <IconButton icon="moon" label="Dark" pressed={isDark} onClick={() => setDark(!isDark)} />
    </header>
  );
}
