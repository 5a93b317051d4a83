import { type Document, parseDocument } from 'yaml';
import { errorText } from '../../../../src/shared/errorText';
import { yamlDepthLimit } from '../../../../src/shared/fileLimits';
import { isTooDeep } from '../../properties/readProperties';

/** What a YAML file holds. Mappings are maps: they keep their order, and any key is just a key. */
export type Data = null | boolean | number | string | readonly Data[] | DataMap;
export type DataMap = ReadonlyMap<string, Data>;

/** Why a base's text can't be read. */
export class SyntaxProblem extends Error {
  constructor(
    message: string,
    readonly line = 1,
  ) {
    super(message);
  }
}

export function isDataMap(data: Data | undefined): data is DataMap {
  return data instanceof Map;
}

export function isDataList(data: Data | undefined): data is readonly Data[] {
  return Array.isArray(data);
}

/** The entries of a mapping; none for anything else. */
export function mapOf(data: Data | undefined): DataMap {
  return isDataMap(data) ? data : new Map();
}

/** The items of a list, or a single value as the only one. */
export function listOf(data: Data | undefined): readonly Data[] {
  return isDataList(data) ? data : data === undefined || data === null ? [] : [data];
}

/** A single value as text: a name may look like a number. */
export function scalarText(data: Data | undefined): string | null {
  return data === undefined || typeof data === 'object' ? null : String(data);
}

/** The order of keys doesn't count. */
export function sameData(a: Data | undefined, b: Data | undefined): boolean {
  if (isDataMap(a)) return isDataMap(b) && a.size === b.size && [...a].every(([key, own]) => sameData(own, b.get(key)));
  if (isDataList(a)) return isDataList(b) && a.length === b.length && a.every((own, at) => sameData(own, b[at]));
  return Object.is(a, b);
}

/** Data from what the `yaml` library or JSON gives. */
export function dataOf(value: unknown, depth = 0): Data {
  if (depth > yamlDepthLimit) throw new SyntaxProblem('This is nested too deeply');
  if (typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean') return value;
  if (typeof value !== 'object' || value === null) return null;
  if (Array.isArray(value)) return value.map((item) => dataOf(item, depth + 1));
  const entries = value instanceof Map ? [...value] : Object.entries(value);
  return new Map(entries.map(([key, inner]) => [String(key), dataOf(inner, depth + 1)]));
}

/** The number of the line in which a position lies, from 1. */
export function lineAt(source: string, position: number): number {
  return source.slice(0, position).split('\n').length;
}

/** The mapping that a text holds, with the tree that tells where its parts stand. Fails with a `SyntaxProblem`. */
export function readYaml(source: string): { readonly document: Document.Parsed; readonly data: DataMap } {
  if (isTooDeep(source)) throw new SyntaxProblem('This is nested too deeply');
  const document = parseDocument(source, { keepSourceTokens: true, prettyErrors: false });
  // YAML takes the start of `!file.hasTag("a")` for a tag and drops it.
  const tag = [...document.errors, ...document.warnings].find(({ code }) => code === 'TAG_RESOLVE_FAILED');
  if (tag) throw new SyntaxProblem('A text that begins with “!” must stand in quotes', lineAt(source, tag.pos[0]));
  const [mistake] = document.errors;
  if (mistake) throw new SyntaxProblem(mistake.message, lineAt(source, mistake.pos[0]));
  const data = documentData(document);
  if (data !== null && !isDataMap(data)) throw new SyntaxProblem('A base begins with a line such as “views:”');
  return { document, data: mapOf(data) };
}

function documentData(document: Document.Parsed): Data {
  try {
    return dataOf(document.toJS({ mapAsMap: true }));
  } catch (error) {
    throw new SyntaxProblem(errorText(error));
  }
}
