import { isSurrogatePair } from './textChanges';

/** The index in a text that a UTF-8 byte offset of the host stands for, never in the middle of a character. */
export function byteOffsetToIndex(text: string, byteOffset: number): number {
  let index = 0;
  for (let bytes = 0; bytes < byteOffset && index < text.length; ) {
    const code = text.charCodeAt(index);
    const isPair = isSurrogatePair(code, text.charCodeAt(index + 1));
    bytes += isPair ? 4 : code < 0x80 ? 1 : code < 0x800 ? 2 : 3;
    index += isPair ? 2 : 1;
  }
  return index;
}
