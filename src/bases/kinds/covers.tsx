import type { CoverRef } from '../../bridge/records/bases';
import { currentVault } from '../../bridge/vaultSettings';
import { Icon } from '../../shared/icons/Icon';
import { imageUrl } from '../../state/thumbnails';

interface CoverProps {
  readonly image: CoverRef | null | undefined;
  /** Shows the whole picture, where it would fill the area. */
  readonly contain: boolean;
}

/** What a cover shows. Null for a picture on the web too: the page's policy would not let it load. */
function coverSource(image: CoverProps['image']): { readonly url: string } | { readonly colour: string } | null {
  if (!image || image.kind === 'remote') return null;
  if (image.kind === 'colour') return { colour: image.value };
  return currentVault() ? { url: imageUrl(image.path) } : null;
}

/** The picture or colour at the top of a card, if it has one. */
export function CardCover({ image, contain }: CoverProps) {
  const source = coverSource(image);
  if (!source) return null;
  if ('colour' in source) return <span class="orvu-base-cover" style={{ '--colour': source.colour }} />;
  const className = contain ? 'orvu-base-cover mod-contain' : 'orvu-base-cover';
  return <img class={className} src={source.url} alt="" loading="lazy" decoding="async" draggable={false} />;
}

/** The picture or colour at the top of a tile, which keeps the place of a missing one. */
export function TileCover(props: CoverProps) {
  if (coverSource(props.image)) return <CardCover {...props} />;
  return (
    <span class="orvu-base-cover is-empty">
      <Icon name="image" />
    </span>
  );
}
