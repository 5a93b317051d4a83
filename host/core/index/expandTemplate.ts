/** What a template may name, as `{{title}}`. */
export interface TemplateValues {
  readonly title: string;
  /** YYYY-MM-DD */
  readonly date: string;
  /** HH:MM */
  readonly time: string;
}

/** Fills the names that are known; any other stays as it is. */
export function expandTemplate(text: string, values: TemplateValues): string {
  return text.replace(/\{\{\s*(title|date|time)\s*\}\}/g, (_, name: keyof TemplateValues) => values[name]);
}

/** The day and time of now, by the clock on the wall. */
export function clockNow(now = new Date()): { readonly date: string; readonly time: string } {
  const digits = (value: number) => String(value).padStart(2, '0');
  const date = [now.getFullYear(), now.getMonth() + 1, now.getDate()].map(digits).join('-');
  return { date, time: [now.getHours(), now.getMinutes()].map(digits).join(':') };
}
