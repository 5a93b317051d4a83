import { shareWords } from './shareWords';

type RandomSource = (values: Uint16Array<ArrayBuffer>) => Uint16Array;

/** Four words joined by hyphens, 44 bits. Each word is equally likely, since 2048 divides 65536. */
export function generateLinkPassword(fill: RandomSource = (values) => crypto.getRandomValues(values)): string {
  return Array.from(fill(new Uint16Array(4)), (value) => shareWords[value & 2047]).join('-');
}
