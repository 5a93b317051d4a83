/** The size that an embed names in place of a caption: "320", "320x200". Null for any other text. */
export function parseImageSize(text: string): { readonly w: number; readonly h: number | null } | null {
  const [, w, h] = /^\s*0*([1-9]\d*)\s*(?:x\s*0*([1-9]\d*)\s*)?$/i.exec(text) ?? [];
  return w ? { w: Number(w), h: h ? Number(h) : null } : null;
}
