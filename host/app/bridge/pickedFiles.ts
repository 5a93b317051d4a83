import { toBase64 } from '../../core/base64';
import { notFound } from '../../core/failures';

/** Content by made-up path: the File API doesn't tell where a file lies. */
const picked = new Map<string, string>();

/** Lets the user choose a picture. Null: none was chosen. */
export async function pickImage(): Promise<string | null> {
  const file = await chosenFile('image/*');
  if (!file) return null;
  const path = `/picked/${picked.size + 1}/${file.name}`;
  picked.set(path, toBase64(new Uint8Array(await file.arrayBuffer())));
  return path;
}

/** The bytes of a picture that was chosen; no other file can be read this way. */
export function readPickedFile(path: string): string {
  const content = picked.get(path);
  if (content === undefined) throw notFound(path);
  return content;
}

/** Opens the browser's file dialog. Undefined: nothing was chosen. */
export function chosenFile(accept: string): Promise<File | undefined> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept });
  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve(input.files?.[0]));
    input.addEventListener('cancel', () => resolve(undefined));
    input.click();
  });
}
