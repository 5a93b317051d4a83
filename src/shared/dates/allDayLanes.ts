/**
 * The lane of each bar, so that bars which share a day never share a lane. The bars are sorted by `start`; both of
 * their day indexes are included.
 */
export function allDayLanes(bars: readonly { readonly start: number; readonly end: number }[]): number[] {
  const laneEnds: number[] = [];
  return bars.map(({ start, end }) => {
    const free = laneEnds.findIndex((laneEnd) => laneEnd < start);
    const lane = free < 0 ? laneEnds.length : free;
    laneEnds[lane] = end;
    return lane;
  });
}
