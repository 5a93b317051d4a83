import { withoutDirectionMarks } from './directionMarks';

/** A text of at most `limit` characters, with "…" for what is left out of its middle. */
export function shortenMiddle(text: string, limit = 40): string {
  return text.length <= limit ? text : keepEnds(text, limit - 1, 0.5);
}

const longestExtension = 8;

/** A file's name in at most `limit` characters: it keeps its extension, and more of its beginning than of its end. */
export function shortenFileName(written: string, limit = 32): string {
  const name = withoutDirectionMarks(written);
  if (name.length <= limit) return name;
  const dot = name.lastIndexOf('.');
  const stemEnd = dot > 0 && name.length - dot <= longestExtension ? dot : name.length;
  const extension = name.slice(stemEnd);
  return keepEnds(name.slice(0, stemEnd), limit - 1 - extension.length, 0.6) + extension;
}

function keepEnds(text: string, limit: number, headShare: number): string {
  const head = Math.ceil(limit * headShare);
  // Half of a character that takes two code units would be drawn as a box.
  return `${text.slice(0, head)}…${text.slice(text.length - (limit - head))}`.replace(/\p{Surrogate}/gu, '');
}
