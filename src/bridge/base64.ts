/** More characters at once exceed the number of arguments that a call may have. */
const sliceLength = 32768;

/** Six times as fast. Chromium 140 and Safari 18.2 have it: once all do, the slices can go. */
const ownToBase64 = Reflect.get(Uint8Array.prototype, 'toBase64') as ((this: Uint8Array) => string) | undefined;

/** Standard base64 with padding, the form in which bytes cross the bridge. */
export function bytesToBase64(bytes: Uint8Array): string {
  if (ownToBase64) return ownToBase64.call(bytes);
  let characters = '';
  for (let start = 0; start < bytes.length; start += sliceLength) {
    characters += String.fromCharCode(...bytes.subarray(start, start + sliceLength));
  }
  return btoa(characters);
}

export function base64ToBytes(text: string): Uint8Array<ArrayBuffer> {
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  for (let index = 0; index < characters.length; index++) bytes[index] = characters.charCodeAt(index);
  return bytes;
}
