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
    if (!(await callHost('exists', path))) {
      await callHost('write', path, content, '');
      return path;
    }
  }
}
