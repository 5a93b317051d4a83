import { Decoration } from '@codemirror/view';
import { InlineMark, ListGlyph, type MarkSide, RailMarker } from './markWidgets';

/*
 * One decoration for each look, for the whole page: the editor sees at once what is as it was, and draws nothing anew.
 */
const known = new Map<string, Decoration>();

function cached(key: string, make: () => Decoration): Decoration {
  const decoration = known.get(key) ?? make();
  known.set(key, decoration);
  return decoration;
}

/** A line with these classes. Headings are ones for screen readers, too. */
export function lineClassDecoration(classes: string): Decoration {
  return cached(classes, () => {
    const level = /(?:^| )orvu-h([1-6])(?: |$)/.exec(classes)?.[1];
    return Decoration.line({ class: classes, ...(level && { attributes: { role: 'heading', 'aria-level': level } }) });
  });
}

/** A mark of the source as one that takes no room: in the rail before the line, or over the line on its side. */
export function cachedReplaceDecoration(text: string, rail: boolean, side: MarkSide): Decoration {
  return cached(rail ? `r\0${text}` : `i\0${side}\0${text}`, () =>
    Decoration.replace({ widget: rail ? new RailMarker(text) : new InlineMark(text, side) }),
  );
}

export function cachedListGlyphDecoration(glyph: string, source: string): Decoration {
  return cached(`l\0${glyph}\0${source}`, () => Decoration.replace({ widget: new ListGlyph(glyph, source) }));
}
