/*
 * Gives the gallery one section, with the page that stands in for a file that can't be decoded.
 */
import { CannotDecodePage } from '../../../../src/components/media/CannotDecodePage';
import type { GallerySection } from '../section';

export const mediaSections: readonly GallerySection[] = [
  { title: "A file that can't be decoded", Samples: () => <CannotDecodePage path="attachments/first-frost.mkv" /> },
];
