/**
 * A copy of the list with the item at `from` placed before the one that was at `to`; `to` may be the length, for the
 * end. Places outside the list change nothing.
 */
export function moveItem<Item>(list: readonly Item[], from: number, to: number): Item[] {
  const moved = [...list];
  if (from < 0 || from >= list.length || to < 0 || to > list.length) return moved;
  moved.splice(to > from ? to - 1 : to, 0, ...moved.splice(from, 1));
  return moved;
}
