import { Decoration } from '@codemirror/view';

/**
 * An element around another one that holds text. The outer has no width and keeps the place in the line, the inner stands
 * where it likes. Of two marks with the same range, the one that includes its start is the outer.
 */
export function textInFrame(
  frameClass: string,
  textClass: string,
  reach: { readonly inclusiveEnd?: boolean } = {},
): readonly Decoration[] {
  return [
    Decoration.mark({ ...reach, class: frameClass, inclusiveStart: true }),
    Decoration.mark({ ...reach, class: textClass }),
  ];
}

/** Where text stands that is set aside: over what follows it, or in a line that has no other text. */
export type AsidePlace = 'over' | 'afterMark' | 'inLine';

const aside = (name: string) => ({
  closed: textInFrame(name, 'orvu-aside-text', { inclusiveEnd: true }),
  open: textInFrame(name, 'orvu-aside-text is-open', { inclusiveEnd: true }),
});

/** Source that takes no room where it is shown. Open, it can be read and written on. */
export const asides: Readonly<Record<AsidePlace, ReturnType<typeof aside>>> = {
  over: aside('orvu-aside'),
  afterMark: aside('orvu-aside mod-after-mark'),
  inLine: aside('orvu-aside mod-in-line'),
};
