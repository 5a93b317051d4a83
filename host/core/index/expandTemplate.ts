import { dayFields, timeFields } from '../../../src/shared/dates/dateStamps';
import { splitFrontmatter } from '../../../src/shared/text/frontmatterText';
import { yamlText } from '../properties/propertyText';

/** What a template may name, as `{{title}}`. */
export interface TemplateValues {
  readonly title: string;
  /** YYYY-MM-DD */
  readonly date: string;
  /** HH:MM */
  readonly time: string;
}

function filled(text: string, values: TemplateValues): string {
  return text.replace(/\{\{\s*(title|date|time)\s*\}\}/g, (_, name: keyof TemplateValues) => values[name]);
}

/** A line of properties whose value, behind a key or the dash of a list, names the title. */
const titledLine = /^( *(?:[\w-]+:|-) +)(.*\{\{\s*title\s*\}\}.*?) *$/;

/** A title like "Re: roof" must not break the YAML around it. */
function filledProperty(line: string, values: TemplateValues): string {
  const [, key, value] = titledLine.exec(line) ?? [];
  if (value === undefined) return filled(line, values);
  const { title } = values;
  if (value.startsWith('"')) return key + filled(value, { ...values, title: JSON.stringify(title).slice(1, -1) });
  if (value.startsWith("'")) return key + filled(value, { ...values, title: title.replaceAll("'", "''") });
  const isOneText = !/^(?:\[|\{(?!\{))|: | #/.test(value);
  return key + (isOneText ? yamlText(filled(value, values)) : filled(value, values));
}

/** Fills the names that are known; any other stays as it is. */
export function expandTemplate(text: string, values: TemplateValues): string {
  const note = splitFrontmatter(text);
  if (!note) return filled(text, values);
  const yaml = note.yaml.replace(/.+/g, (line) => filledProperty(line, values));
  return note.open + yaml + note.close + filled(note.body, values);
}

/** The day and time of now, by the clock on the wall. */
export function clockNow(now = new Date()): { readonly date: string; readonly time: string } {
  return { date: dayFields(now).join('-'), time: timeFields(now).slice(0, 2).join(':') };
}
