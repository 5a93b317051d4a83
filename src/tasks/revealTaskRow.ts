/** The paths of the lines of each windowed group, by the group's index; null for a line that is no task. */
export type WindowedPaths = () => readonly (readonly (string | null)[])[];

/** The row of a task, if it is drawn. */
export function taskRowIn(list: Element, path: string): HTMLElement | null {
  return list.querySelector(`[data-orvu-task="${CSS.escape(path)}"]`);
}

/** Scrolls to where a row that isn't drawn would stand: all lines of a group have one height. */
function scrollToPlace(list: Element, path: string, groups: ReturnType<WindowedPaths>): void {
  const index = groups.findIndex((paths) => paths.includes(path));
  const paths = groups[index];
  const drawn = list.querySelector(`[data-orvu-win="${index}"]`);
  const scroller = drawn?.closest('.orvu-scroll');
  if (!paths || !drawn || !scroller) return;
  const box = drawn.getBoundingClientRect();
  const view = scroller.getBoundingClientRect();
  scroller.scrollTop += box.top + (box.height * paths.indexOf(path)) / paths.length - view.top - view.height / 2;
}

const maxFrames = 4;

/** Brings the row or card of a task into view on the next frame, also from outside the window of drawn rows. */
export function revealTaskRow(
  list: Element,
  path: string,
  groups: WindowedPaths,
  onShown?: (row: HTMLElement) => void,
  onMissing?: () => void,
): void {
  const attempt = (frame: number) => {
    const row = taskRowIn(list, path);
    if (row) {
      row.scrollIntoView({ block: 'nearest', inline: 'nearest' });
      onShown?.(row);
    } else if (frame < maxFrames) {
      scrollToPlace(list, path, groups());
      requestAnimationFrame(() => attempt(frame + 1));
    } else onMissing?.();
  };
  requestAnimationFrame(() => attempt(0));
}
