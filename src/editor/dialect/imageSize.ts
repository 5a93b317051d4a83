/** The size that an embed names in place of a caption: "320", "320x200". Null for any other text. */
export function parseImageSize(text: string): { readonly w: number; readonly h: number | null } | null {
  const [, w, h] = /^\s*0*([1-9]\d*)\s*(?:x\s*0*([1-9]\d*)\s*)?$/i.exec(text) ?? [];
  return w ? { w: Number(w), h: h ? Number(h) : null } : null;
}

/** What an embed says behind its first "|": words, and the size behind the last one. "A lock|200" */
export function parseImageCaption(text: string) {
  const bar = text.lastIndexOf('|');
  const size = parseImageSize(text.slice(bar + 1));
  return { words: size ? text.slice(0, Math.max(bar, 0)) : text, size };
}
