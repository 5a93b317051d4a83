/** What was measured in several rounds: ours, and what it is compared with. */
export interface Samples<Sample> {
  readonly ours: readonly Sample[];
  readonly peer: readonly Sample[];
}

/** So that the whole bench ends within ten minutes, a figure with enough rounds gets no more once it has taken this long. */
const longestMs = 5000;

/**
 * Measures two things in turn, so that whatever else the machine is doing hits both. The first round only warms up.
 */
export async function interleaved<Sample>(
  rounds: number,
  ours: (round: number) => Promise<Sample>,
  peer: (round: number) => Promise<Sample>,
  enoughRounds = 2,
): Promise<Samples<Sample>> {
  const samples: { ours: Sample[]; peer: Sample[] } = { ours: [], peer: [] };
  const start = performance.now();
  for (let round = 0; round <= rounds; round++) {
    if (round > enoughRounds && performance.now() - start > longestMs) break;
    const isWarmUp = round === 0;
    // Who comes second may find things ready.
    const steps = [
      async () => push(samples.ours, await ours(round), isWarmUp),
      async () => push(samples.peer, await peer(round), isWarmUp),
    ];
    for (const step of round % 2 === 0 ? steps : steps.reverse()) await step();
  }
  return samples;
}

function push<Sample>(list: Sample[], sample: Sample, isWarmUp: boolean): void {
  if (!isWarmUp) list.push(sample);
}

/** The value below which this part of the numbers lies: 0.5 gives the median. */
export function quantile(numbers: readonly number[], part: number): number {
  const sorted = [...numbers].sort((a, b) => a - b);
  const place = (sorted.length - 1) * part;
  const below = sorted[Math.floor(place)] ?? Number.NaN;
  const above = sorted[Math.ceil(place)] ?? Number.NaN;
  return below + (above - below) * (place % 1);
}
