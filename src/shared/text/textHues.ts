const chipHues = [25, 60, 95, 150, 195, 235, 280, 330] as const;
const userHues = [12, 32, 52, 92, 142, 172, 196, 216, 246, 276, 306, 336] as const;

/** 32-bit FNV-1a over the text's UTF-16 code units. Stored colours and other devices rely on its values. */
export function fnv1a(text: string): number {
  let hash = 2166136261;
  for (let index = 0; index < text.length; index += 1) hash = Math.imul(hash ^ text.charCodeAt(index), 16777619);
  return hash >>> 0;
}

/** Hue of a tag or another value, the same in any letter case. */
export function chipHue(text: string): number {
  return pick(chipHues, text.toLowerCase());
}

/** Hue of a person, the same on every device. */
export function userHue(userId: string): number {
  return pick(userHues, userId);
}

/** Any hue from 0 to 359, the same for the same text. */
export function hashHue(text: string): number {
  return fnv1a(text) % 360;
}

/** Hue of an e-mail address: any of the 360, the same in any letter case. */
export function mailAvatarHue(address: string): number {
  return fnv1a(address.toLowerCase()) % 360;
}

function pick(hues: readonly number[], text: string): number {
  return hues[fnv1a(text) % hues.length] ?? 0;
}
