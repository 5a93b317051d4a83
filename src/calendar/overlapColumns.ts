interface Span {
  readonly startMin: number;
  readonly endMin: number;
}

/** A place among `cols` columns of equal width. */
export interface Column {
  col: number;
  cols: number;
}

/**
 * Sets the spans of one day side by side; the answer is in their order. Spans that overlap, directly or through others,
 * share the width. Spans that only touch don't overlap.
 */
export function overlapColumns(spans: readonly Span[]): Column[] {
  const entries = spans.map(({ startMin, endMin }) => ({
    start: startMin,
    end: Math.max(startMin, endMin),
    place: { col: 0, cols: 1 },
  }));
  let cluster: Column[] = [];
  let columnEnds: number[] = [];
  const closeCluster = () => {
    for (const place of cluster) place.cols = columnEnds.length;
    cluster = [];
    columnEnds = [];
  };
  for (const { start, end, place } of entries.toSorted((a, b) => a.start - b.start || b.end - a.end)) {
    if (columnEnds.every((columnEnd) => columnEnd <= start)) closeCluster();
    const free = columnEnds.findIndex((columnEnd) => columnEnd <= start);
    place.col = free < 0 ? columnEnds.length : free;
    columnEnds[place.col] = end;
    cluster.push(place);
  }
  closeCluster();
  return entries.map(({ place }) => place);
}
