import { Icon } from '../../src/shared/icons/Icon';
import { snapshot } from './snapshot';

/** An icon by its value. Glyphs that the snapshot brings are drawn from there, so that no catalogue has to be read. */
export function SnapshotIcon({ value }: { readonly value: string }) {
  const exported = snapshot.value?.icons[value];
  if (exported && 'svg' in exported) {
    const mask = `url("data:image/svg+xml,${encodeURIComponent(exported.svg)}")`;
    return <span class="phone-icon mod-glyph" style={{ '--glyph': mask }} />;
  }
  return (
    <span class="phone-icon">
      <Icon name={value} />
    </span>
  );
}
