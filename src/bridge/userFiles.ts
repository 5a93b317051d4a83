import { parseJsonObject } from '../shared/parseJson';
import { callHost } from './hostCall';

const userIdPattern = /^(local|[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12})$/;

/** "local", or a UUID in lower case: nothing else may become part of a path. */
export function isUserId(id: unknown): id is string {
  return typeof id === 'string' && userIdPattern.test(id);
}

/** Where one of a user's own files lies in the vault. */
function userFilePath(id: string, fileName: string): string {
  if (!isUserId(id)) throw new Error(`not a user id: ${JSON.stringify(id)}`);
  return `.orvu/users/${id}/${fileName}`;
}

export const userPreferencesPath = (id: string): string => userFilePath(id, 'preferences.json');
export const userStatePath = (id: string): string => userFilePath(id, 'state.json');
export const userSpacesPath = (id: string): string => userFilePath(id, 'spaces.json');
export const userLinksPath = (id: string): string => userFilePath(id, 'links.json');

type JsonObject = Record<string, unknown>;

/** A settings file as it was found. Whoever writes over one must know whether there was something to lose. */
export type JsonObjectFile =
  | { readonly kind: 'missing' }
  | { readonly kind: 'unreadable'; readonly error: unknown }
  /** Its text is no JSON object. */
  | { readonly kind: 'broken'; readonly text: string }
  | { readonly kind: 'object'; readonly object: JsonObject };

/** Opens a file that holds a JSON object. Throws only when the host can't say whether the file exists. */
export function openJsonObjectFile(path: string): JsonObjectFile {
  if (!callHost('exists', [path])) return { kind: 'missing' };
  let text: string;
  try {
    text = callHost('readText', [path]);
  } catch (error) {
    return { kind: 'unreadable', error };
  }
  const object = parseJsonObject(text);
  return object ? { kind: 'object', object } : { kind: 'broken', text };
}

/** The object in a JSON file. Null when there is no such file; empty when it holds anything else or can't be read. */
export function readJsonObjectFile(path: string): JsonObject | null {
  const file = openJsonObjectFile(path);
  if (file.kind === 'missing') return null;
  return file.kind === 'object' ? file.object : {};
}
