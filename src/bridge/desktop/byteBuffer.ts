/** Gives code of the desktop build the one thing it asks of the global `Buffer`, where there is none. */
export function installByteBuffer(): void {
  if ('Buffer' in globalThis) return;
  Object.defineProperty(globalThis, 'Buffer', {
    value: { from: (buffer: ArrayBuffer) => new Uint8Array(buffer) },
    configurable: true,
    writable: true,
  });
}
