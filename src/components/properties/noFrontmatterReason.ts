/*
 * Explains to the user why a file has no property block, by testing its path against a short table
 * of patterns, with a general sentence for the rest.
 */
import { basePattern, htmlPattern, sheetPattern } from '../../bridge/fileKind';

/**
 * The first match wins, so a narrower pattern must stand before a wider one.
 */
const reasons: readonly (readonly [RegExp, string])[] = [
  [
    htmlPattern,
    'An HTML file is a whole document — its metadata belongs in <head>, and a property block above the doctype would show up as text on the page.',
  ],
  [
    basePattern,
    'A view file is itself a YAML document: its top-level keys are the view, and a property block would open a second document inside it.',
  ],
  [sheetPattern, 'A spreadsheet keeps its schema in the header row, so there is nowhere for a property block to go.'],
];

/** Why a file that is no note has no properties. */
export function noFrontmatterReason(path: string): string {
  // Without a match `find` gives undefined, and `??` puts the general sentence in its place.
  return (
    reasons.find(([pattern]) => pattern.test(path))?.[1] ??
    'Frontmatter is a markdown convention. This file is indexed, linkable and searchable, but it has no properties.'
  );
}
