import { LanguageDescription, LanguageSupport, StreamLanguage, type StreamParser } from '@codemirror/language';
import { fileExtensionOf } from '../../shared/pathParts';

/** A code file's grammar, fetched when a text first needs it, and what people call it. */
export interface CodeLanguage {
  readonly lang: LanguageDescription;
  readonly label: string;
}

const grammar = (name: string, load: () => Promise<LanguageSupport>) => LanguageDescription.of({ name, load });

const script = (name: string, options: { readonly jsx?: boolean; readonly typescript?: boolean }) =>
  grammar(name, async () => (await import('@codemirror/lang-javascript')).javascript(options));

const lineByLine = (name: string, load: () => Promise<StreamParser<unknown>>) =>
  grammar(name, async () => new LanguageSupport(StreamLanguage.define(await load())));

const javascript = script('JavaScript', {});
const javascriptWithJsx = script('JavaScript with JSX', { jsx: true });
const typescript = script('TypeScript', { typescript: true });
const typescriptWithJsx = script('TypeScript with JSX', { typescript: true, jsx: true });
const json = grammar('JSON', async () => (await import('@codemirror/lang-json')).json());
const css = grammar('CSS', async () => (await import('@codemirror/lang-css')).css());
const html = grammar('HTML', async () => (await import('@codemirror/lang-html')).html());
const yaml = grammar('YAML', async () => (await import('@codemirror/lang-yaml')).yaml());
const shell = lineByLine('Shell', async () => (await import('@codemirror/legacy-modes/mode/shell')).shell);
const toml = lineByLine('TOML', async () => (await import('@codemirror/legacy-modes/mode/toml')).toml);
const properties = lineByLine(
  'Properties',
  async () => (await import('@codemirror/legacy-modes/mode/properties')).properties,
);

/** One row a language: the words that stand for it, then what they give. */
function byWord<T>(rows: readonly (readonly [words: string, value: T])[]): ReadonlyMap<string, T> {
  return new Map(rows.flatMap(([words, value]) => words.split(' ').map((word) => [word, value] as const)));
}

/** Languages of code files. */
export const codeLanguageByExtension = byWord<CodeLanguage>([
  ['html htm', { lang: html, label: 'HTML' }],
  ['css', { lang: css, label: 'CSS' }],
  ['js mjs cjs jsx', { lang: javascriptWithJsx, label: 'JavaScript' }],
  ['ts tsx', { lang: typescriptWithJsx, label: 'TypeScript' }],
  ['json jsonc', { lang: json, label: 'JSON' }],
]);

/** Languages of code blocks in notes: more of them than files have, and JSX only where it is asked for. */
export const fenceLanguages = byWord<LanguageDescription>([
  ['js mjs cjs javascript', javascript],
  ['jsx', javascriptWithJsx],
  ['ts typescript', typescript],
  ['tsx', typescriptWithJsx],
  ['json jsonc', json],
  ['css scss', css],
  ['html xml svg', html],
  ['yaml yml', yaml],
  ['sh bash zsh shell console', shell],
  ['ini', properties],
  ['toml', toml],
]);

export function languageForPath(path: string): LanguageDescription | null {
  return codeLanguageByExtension.get(fileExtensionOf(path))?.lang ?? null;
}

/** What the code pane calls a file's language: "JSON", "PY", or "Text" without an extension. */
export function languageLabel(path: string): string {
  const extension = fileExtensionOf(path);
  return codeLanguageByExtension.get(extension)?.label ?? (extension.toUpperCase() || 'Text');
}

/** The first word behind a code block's opening fence. */
function fenceWord(info: string): string {
  return info.trim().split(/\s/, 1)[0] ?? '';
}

export function languageForFence(info: string): LanguageDescription | null {
  return fenceLanguages.get(fenceWord(info).toLowerCase()) ?? null;
}
