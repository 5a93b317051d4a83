import { base64ToBytes, bytesToBase64 } from '../../bridge/base64';
import { errorText } from '../../bridge/hostErrors';
import { type InkPoint, readPointStream, StrokeCodecError, writePointStream } from '../../shared/inkPointStream';

export { type InkPoint, StrokeCodecError };

/** The `points` of a stroke: its `InkPointStream` in base64. Places are rounded to tenths. */
export function encodeInkPoints(points: readonly InkPoint[], withPressure: boolean): string {
  return bytesToBase64(writePointStream(points, withPressure));
}

/** The points that `encodeInkPoints` has written. Fails with `StrokeCodecError`. */
export function decodeInkPoints(text: string, withPressure: boolean): InkPoint[] {
  try {
    return readPointStream(base64ToBytes(text), withPressure);
  } catch (error) {
    throw error instanceof StrokeCodecError ? error : new StrokeCodecError(errorText(error));
  }
}
