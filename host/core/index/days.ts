/** A day as YYYY-MM-DD. Month and day are checked roughly, so that "2026-99-99" stays a text. */
const day = String.raw`\d{4}-(?:0[1-9]|1[0-2])-(?:0[1-9]|[12]\d|3[01])`;

const wholeDay = new RegExp(`^${day}$`);
const dayAndTime = new RegExp(String.raw`^${day}[T ]\d{2}:\d{2}`);
const anyDay = new RegExp(String.raw`(?<![\d-])${day}(?![\d-])`, 'g');

export function isDay(text: string): boolean {
  return wholeDay.test(text);
}

/** Whether a text begins with a day and a time. */
export function isDateTime(text: string): boolean {
  return dayAndTime.test(text);
}

/** The days that a text names, each once. */
export function daysIn(text: string): string[] {
  return [...new Set(text.match(anyDay))];
}
