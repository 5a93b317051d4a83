import { joined, splitName } from '../vaultPath';

/** The path of a name in a folder, with " 2", " 3" and so on before its extension while something else has it. */
export function freePath(folder: string, name: string, isTaken: (path: string) => boolean): string {
  const [stem, extension] = splitName(name);
  let path = joined(folder, name);
  for (let number = 2; isTaken(path); number++) path = joined(folder, `${stem} ${number}${extension}`);
  return path;
}
