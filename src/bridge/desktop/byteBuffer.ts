/** A function, since libraries ask whether a value is an instance of `Buffer` wherever they find that name. */
const ByteBuffer = Object.assign(function Buffer() {}, { from: (buffer: ArrayBuffer) => new Uint8Array(buffer) });

/** Gives code of the desktop build the one thing it asks of the global `Buffer`, where there is none. */
export function installByteBuffer(): void {
  if ('Buffer' in globalThis) return;
  Object.defineProperty(globalThis, 'Buffer', { value: ByteBuffer, configurable: true, writable: true });
}
