/** The lane of each bar, so that no two in a lane share a day. Bars come sorted by `start`; both ends are included. */
export function allDayLanes(bars: readonly { readonly start: number; readonly end: number }[]): number[] {
  const laneEnds: number[] = [];
  return bars.map(({ start, end }) => {
    const free = laneEnds.findIndex((laneEnd) => laneEnd < start);
    const lane = free < 0 ? laneEnds.length : free;
    laneEnds[lane] = end;
    return lane;
  });
}
