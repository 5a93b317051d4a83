import type { BaseRow } from '../../bridge/records/bases';
import { rowTitle } from '../cells/cellText';
import { RowLink } from '../cells/RowLink';
import type { LayoutProps } from '../layoutProps';
import { TileCover } from './covers';
import { viewKnobs } from './viewKnobs';
import { WindowedGroups } from './WindowedGroups';

/** Tiles are smaller than cards, unless the view says how large they are. */
export const defaultTileWidth = 144;

/** A view as pictures, each with its title. */
export function GalleryKind({ view, tab }: Pick<LayoutProps, 'view' | 'tab'>) {
  const tile = (row: BaseRow, index: number) => (
    <RowLink key={row.path} path={row.path} class="orvu-base-tile">
      <TileCover image={view.images[index]} contain={view.image_contain} />
      <span dir="auto">{rowTitle(row)}</span>
    </RowLink>
  );
  const style = { '--orvu-base-card-w': `${defaultTileWidth}px`, ...viewKnobs(tab) };
  return <WindowedGroups view={view} as="div" class="orvu-base-grid" style={style} item={tile} />;
}
