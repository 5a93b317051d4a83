import { closesFrontmatter, type FrontmatterBlock, findFrontmatter } from './frontmatterBounds';

/** A note cut into its properties and its text. The four parts together are the note again. */
export interface SplitNote {
  /** The line "---" that opens the properties, with its line break. */
  readonly open: string;
  readonly yaml: string;
  readonly close: string;
  readonly body: string;
}

/** Cuts a note that begins with a closed block of properties; null for any other. */
export function splitFrontmatter(text: string): SplitNote | null {
  const block = findFrontmatter(text);
  if (!block?.closed) return null;
  const { yaml, from, to, end } = block;
  return { open: text.slice(0, from), yaml, close: text.slice(to, end), body: text.slice(end) };
}

const keyOf = (line: string) => /^([A-Za-z_][\w-]*):/.exec(line)?.[1];

/** Whether a line belongs to the value of the key above it. */
const continuesValue = (line: string) => /^[ \t-]/.test(line) && !closesFrontmatter(line);

const lineBreakOf = (block: FrontmatterBlock, text: string) => (text[block.from - 2] === '\r' ? '\r\n' : '\n');

/**
 * Gives the text of a new note a property, as the first of its block. One that it has stays unless `replace` is set.
 * `yaml` is written as it is: a text goes through `yamlScalar` first.
 */
export function setFrontmatterLine(text: string, key: string, yaml: string, replace: boolean): string {
  const block = findFrontmatter(text);
  if (!block || !text.includes('\n')) return `---\n${key}: ${yaml}\n---\n${text}`;
  const lines = block.yaml.split(/(?<=\n)/);
  const found = lines.findIndex((line) => line.startsWith(`${key}:`));
  if (found >= 0 && !replace) return text;
  let replaced = found < 0 ? 0 : 1;
  while (replaced > 0 && continuesValue(lines[found + replaced] ?? '')) replaced++;
  lines.splice(Math.max(found, 0), replaced, `${key}: ${yaml}${lineBreakOf(block, text)}`);
  return text.slice(0, block.from) + lines.join('') + text.slice(block.to);
}

/** The lines of a seed's properties, each key with the lines of its value, without the keys that a template has. */
function linesToKeep(seed: string, template: string): string[] {
  const [templateHead = ''] = template.split(/^[ \t]*\r?\n/m, 1);
  // All of its block, also behind a blank line: a key that stands twice is no YAML.
  const lines = `${templateHead}\n${splitFrontmatter(template)?.yaml ?? ''}`.split('\n');
  const taken = new Set(lines.map(keyOf));
  let isKept = false;
  return seed.split(/\r?\n/).filter((line) => {
    const key = keyOf(line);
    isKept = key === undefined ? isKept && continuesValue(line) : !taken.has(key);
    return isKept;
  });
}

/** The text of a new note from the properties that the vault gives it and a template. Where both have a key, the template's counts. */
export function mergeSeedAndTemplate(seed: string, template: string): string {
  if (template === '') return withLastLine(seed);
  const kept = linesToKeep(seed, template);
  if (kept.length === 0) return withLastLine(template);
  const block = findFrontmatter(template);
  if (!block) return withLastLine(seed) + template;
  const lines = kept.map((line) => line + lineBreakOf(block, template));
  return withLastLine(template.slice(0, block.from) + lines.join('') + template.slice(block.from));
}

/** A text that ends right behind its properties gets the line on which it goes on. */
function withLastLine(text: string): string {
  const block = findFrontmatter(text);
  return block?.closed && block.end === text.length && !text.endsWith('\n') ? text + lineBreakOf(block, text) : text;
}

/** The line break that new lines of a note get. */
export const lineBreakIn = (text: string): string => (text.includes('\r\n') ? '\r\n' : '\n');

/** A text as a double-quoted YAML scalar on one line. */
export function quoteYamlText(text: string): string {
  return JSON.stringify(text.replace(/\r\n|[\r\n]/g, ' '));
}

/** Whether a line ends the properties of a meeting's note, where YAML's "..." does so too. */
export const endsYamlDocument = (line: string): boolean => closesFrontmatter(line) || /^\.\.\.\r?$/.test(line);

/** A note without one property and the lines of its value. */
export function removeFrontmatterKey(text: string, key: string): string {
  const block = findFrontmatter(text);
  if (!block) return text;
  let isOver = false;
  let isDropped = false;
  const kept = block.yaml.split(/(?<=\n)/).filter((withBreak) => {
    const line = withBreak.replace(/\n$/, '');
    isOver ||= endsYamlDocument(line);
    isDropped = !isOver && (line.startsWith(`${key}:`) || (isDropped && continuesValue(line)));
    return !isDropped;
  });
  return text.slice(0, block.from) + kept.join('') + text.slice(block.to);
}
