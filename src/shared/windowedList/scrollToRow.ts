/** Scrolls no further than it takes to show a row. By arithmetic, since one far away isn't drawn: the rows have no gaps. */
export function scrollToRow(scroller: HTMLElement, index: number, rowHeight: number): void {
  const top = index * rowHeight;
  scroller.scrollTop = Math.min(top, Math.max(scroller.scrollTop, top + rowHeight - scroller.clientHeight));
}
