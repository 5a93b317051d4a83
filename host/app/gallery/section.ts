import type { ComponentType } from 'preact';

/** One row of the gallery: a component, or a few that belong together, in each of its states. */
export interface GallerySection {
  readonly title: string;
  readonly Samples: ComponentType;
}
