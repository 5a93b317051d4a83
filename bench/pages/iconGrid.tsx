/*
 * Fills the page with icon cells of three families, either through the app's own grid or as a
 * plain grid of the same cells. The catalogues are handed over first, and only then are the names
 * asked for.
 */
import { render } from 'preact';
import { IconCell, IconGrid } from '../../src/components/icons/IconGrid';
import { iconNames, provideIconFiles } from '../../src/shared/icons/iconCatalogue';
import type { ListKind } from './longList';

declare global {
  var showIconGrid: (kind: ListKind, catalogues: Readonly<Record<string, string>>) => void;
}

/** As many as pass by while it is measured. */
const plainCells = 4000;

const nothing = () => {};

globalThis.showIconGrid = (kind, catalogues) => {
  // A catalogue that was not passed reads as empty text instead of failing here.
  provideIconFiles({ readText: (name) => catalogues[name] ?? '', imageUrl: (file) => file });
  // The family goes into the value, which is also the key of a plain cell, so a label that two
  // families share still gives two keys.
  const choices = ['lu', 'tb', 'ph'].flatMap((family) =>
    iconNames(family).map((label) => ({ value: `${family}:${label}`, label, keywords: '' })),
  );
  render(
    <div class="orvu-icon-body" style="height: 100vh">
      {kind === 'windowed' ? (
        <IconGrid choices={choices} selected={null} cursor={0} columns={{ current: 1 }} onPick={nothing} />
      ) : (
        <div class="orvu-icon-scroll">
          <div class="orvu-icon-grid">
            {choices.slice(0, plainCells).map(({ value, label }) => (
              <IconCell key={value} value={value} label={label} selected={false} onPick={nothing} />
            ))}
          </div>
        </div>
      )}
    </div>,
    document.body,
  );
};
