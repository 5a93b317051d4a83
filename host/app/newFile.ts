import { callHost } from './hostRoute';

/** Writes a file and answers its path: the name has a number when there is such a file already. */
export async function writeNewFile(
  folder: string,
  name: string,
  extension: string,
  content: string | { readonly base64: string },
): Promise<string> {
  for (let number = 1; ; number++) {
    const path = `${folder && `${folder}/`}${name}${number > 1 ? ` ${number}` : ''}.${extension}`;
    // Accents have two spellings, which disks may tell apart and people can't.
    const isTaken = (await callHost('exists', path.normalize('NFD'))) || (await callHost('exists', path.normalize()));
    if (!isTaken) {
      await callHost('write', path, content, '');
      return path;
    }
  }
}
