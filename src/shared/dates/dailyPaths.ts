import { joinPath } from '../pathParts';
import { formatIsoDate, isRealDay } from './days';

interface DailySettings {
  readonly dailyFolder: string;
  readonly dailyFormat: string;
}

const tokens = /\[([^\]]*)\]|YYYY|YY|MM?|DD?|./gs;

/** How each token of a format writes its part of a day, and how that is found again. */
const fields: Readonly<Record<string, { readonly write: (day: string) => string; readonly digits: string }>> = {
  YYYY: { write: (day) => day.slice(0, 4), digits: '\\d{4}' },
  YY: { write: (day) => day.slice(2, 4), digits: '\\d{2}' },
  MM: { write: (day) => day.slice(5, 7), digits: '\\d{2}' },
  M: { write: (day) => `${Number(day.slice(5, 7))}`, digits: '\\d{1,2}' },
  DD: { write: (day) => day.slice(8, 10), digits: '\\d{2}' },
  D: { write: (day) => `${Number(day.slice(8, 10))}`, digits: '\\d{1,2}' },
};

/** Whether a format has letters outside brackets that are no part of a day here, such as "MMMM". */
export function hasUnknownTokens(dailyFormat: string): boolean {
  const runs = dailyFormat.replace(/\[[^\]]*\]/g, ' ').match(/(\p{L})\1*/gu) ?? [];
  return runs.some((run) => !fields[run]);
}

/** Turns days into the paths of their daily notes, and back. */
export function dailyPaths({ dailyFolder, dailyFormat }: DailySettings) {
  const folder = dailyFolder.replace(/\/+$/, '');
  const parts = Array.from(dailyFormat.matchAll(tokens), ([token, quoted]) => ({ token, text: quoted ?? token }));
  // A part that is named again holds the same. To look for it anew each time could take for ever.
  const source = parts.map(({ token, text }, at) => {
    if (!fields[token]) return literal(text);
    const isFirst = parts.findIndex((part) => part.token === token) === at;
    return isFirst ? `(?<${token}>${fields[token].digits})` : `\\k<${token}>`;
  });
  const pattern = new RegExp(`^${joinPath(literal(folder), source.join(''))}\\.md$`);

  const pathOf = (day: string): string =>
    joinPath(folder, `${parts.map(({ token, text }) => fields[token]?.write(day) ?? text).join('')}.md`);

  function dayOf(path: string): string | null {
    const found = pattern.exec(path)?.groups;
    if (!found) return null;
    const { YYYY, YY, MM, M, DD, D } = found;
    const day = formatIsoDate(Number(YYYY ?? `20${YY}`), Number(MM ?? M), Number(DD ?? D));
    return isRealDay(day) && pathOf(day) === path ? day : null;
  }

  return { pathOf, dayOf };
}

function literal(text: string): string {
  return text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
}
