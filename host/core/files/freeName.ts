import { joinPath, splitExtension } from '../../../src/shared/pathParts';

/** Most disks take no longer names. */
const nameByteLimit = 255;
const encoder = new TextEncoder();

/** The path of a name in a folder, with " 2", " 3" and so on before its extension while something else has it. */
export function freePath(folder: string, name: string, isTaken: (path: string) => boolean): string {
  const { stem, extension } = splitExtension(name);
  let path = joinPath(folder, name);
  for (let number = 2; isTaken(path); number++)
    path = joinPath(folder, nameWithinLimit(stem, ` ${number}${extension}`));
  return path;
}

/** A name with a new ending. Its start is cut where a disk would refuse the whole, with `reservedBytes` for what may follow. */
export function nameWithinLimit(start: string, ending: string, reservedBytes = 0): string {
  const characters = [...start];
  while (encoder.encode(characters.join('') + ending).length > nameByteLimit - reservedBytes) characters.pop();
  return characters.join('') + ending;
}
