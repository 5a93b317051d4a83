import { dayFields, timeFields } from '../../../src/shared/dates/dateStamps';
import { baseName, dirName, joinPath, splitExtension } from '../../../src/shared/pathParts';
import { checkedFilePath } from '../vaultPath';
import { freePath, nameWithinLimit } from './freeName';

/** Whose text a conflict copy holds, in the words of its name: the user's, or what another program wrote. */
const versionNames = { editor: 'Your version', external: 'Other version' } as const;

/** What makes a name that of a conflict copy: the time, whose version it is, and a number where it was taken. */
export const copyMark =
  /\.conflict-(\d{4})(\d\d)(\d\d)-(\d\d)(\d\d)\d\d(?: (Your version|Other version))?( \d+)?(?=\.|$)/;

/** A free place beside a file, like "Tea.conflict-20260131-070559 Your version.md". */
export function conflictCopyPath(path: string, origin: string, isTaken: (path: string) => boolean): string {
  const version = origin === 'editor' ? versionNames.editor : versionNames.external;
  const name = copyName(checkedFilePath(path), `.conflict-${timeStamp(new Date())} ${version}`);
  return freePath(dirName(path), name, isTaken);
}

/** Whether `copy` holds the user's own text of the file at `path`. */
export function isOwnCopyOf(copy: string, path: string): boolean {
  const [mark = '', , , , , , version, number = ''] = copyMark.exec(baseName(copy)) ?? [];
  if (version !== versionNames.editor) return false;
  const plainMark = mark.slice(0, mark.length - number.length);
  return copy.replace(mark, plainMark) === joinPath(dirName(path), copyName(path, plainMark));
}

function copyName(path: string, mark: string): string {
  const { stem, extension } = splitExtension(baseName(path));
  return nameWithinLimit(stem, mark + extension, ' 100'.length);
}

/** Local time as YYYYMMDD-HHMMSS. */
function timeStamp(now: Date): string {
  return `${dayFields(now).join('')}-${timeFields(now).join('')}`;
}
