import { joined, splitName } from '../vaultPath';

/** Most disks take no longer names. */
const longestName = 255;
const encoder = new TextEncoder();

/** The path of a name in a folder, with " 2", " 3" and so on before its extension while something else has it. */
export function freePath(folder: string, name: string, isTaken: (path: string) => boolean): string {
  const [stem, extension] = splitName(name);
  let path = joined(folder, name);
  for (let number = 2; isTaken(path); number++) path = joined(folder, lengthened(stem, ` ${number}${extension}`));
  return path;
}

/** A name with a new ending, its start cut where a disk would refuse the whole. `room` is kept for what may follow. */
export function lengthened(start: string, ending: string, room = 0): string {
  const signs = [...start];
  while (encoder.encode(signs.join('') + ending).length > longestName - room) signs.pop();
  return signs.join('') + ending;
}
