/**
 * The bytes of a stroke's points. For each point: the steps in x and y in tenths of a unit, each a zig-zag number in
 * base 128 with the low digits first, then one byte of pressure where the stroke has any.
 */

/** The pressure runs from 0 to 1. */
export type InkPoint = readonly [x: number, y: number, pressure: number];

/** The points of a stroke can't be read. */
export class StrokeCodecError extends Error {
  override readonly name = 'StrokeCodecError';
}

const longestNumber = 8;

export function writePointStream(points: readonly InkPoint[], withPressure: boolean): Uint8Array {
  const bytes: number[] = [];
  let [lastX, lastY] = [0, 0];
  for (const [x, y, pressure] of points) {
    const [tenthsX, tenthsY] = [Math.round(x * 10), Math.round(y * 10)];
    writeNumber(bytes, tenthsX - lastX);
    writeNumber(bytes, tenthsY - lastY);
    if (withPressure) bytes.push(Math.round(Math.min(1, Math.max(0, pressure)) * 255));
    [lastX, lastY] = [tenthsX, tenthsY];
  }
  return Uint8Array.from(bytes);
}

/** Bit operators would cut the number to 32 bits. */
function writeNumber(bytes: number[], value: number): void {
  let rest = value >= 0 ? 2 * value : -2 * value - 1;
  for (; rest >= 128 && Number.isFinite(rest); rest = Math.floor(rest / 128)) bytes.push((rest % 128) + 128);
  bytes.push(rest);
}

/** Points without pressure get 0.5. Fails with `StrokeCodecError`. */
export function readPointStream(bytes: Uint8Array, withPressure: boolean): InkPoint[] {
  const points: InkPoint[] = [];
  let [at, x, y] = [0, 0, 0];

  function readByte(place: string): number {
    const byte = bytes[at++];
    if (byte === undefined) throw new StrokeCodecError(`the stream ends ${place}`);
    return byte;
  }

  function readNumber(): number {
    for (let digit = 0, value = 0; ; digit++) {
      const byte = readByte('inside a number');
      if (digit === longestNumber) throw new StrokeCodecError('a number is longer than 53 bits');
      value += (byte % 128) * 128 ** digit;
      if (byte < 128) return value % 2 === 0 ? value / 2 : -(value + 1) / 2;
    }
  }

  while (at < bytes.length) {
    x += readNumber();
    y += readNumber();
    points.push([x / 10, y / 10, withPressure ? readByte('before a pressure byte') / 255 : 0.5]);
  }
  return points;
}
