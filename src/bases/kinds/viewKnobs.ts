import type { BaseViewConfig } from '../../bridge/records/bases';

/** The sizes that a view declares, as the custom properties that the layouts read. */
export function viewKnobs({ card_size, image_aspect_ratio, column_width }: BaseViewConfig): Record<string, string> {
  return {
    ...(card_size !== null && { '--orvu-base-card-w': `${card_size}px` }),
    ...(image_aspect_ratio !== null && { '--orvu-base-card-ratio': `${image_aspect_ratio}` }),
    ...(column_width !== null && { '--orvu-base-column-w': `${column_width}px` }),
  };
}
