/** Up to eight random characters, 0-9 and a-z. Tells things apart within one page, guards nothing. */
export function randomId(): string {
  return Math.random().toString(36).slice(2, 10);
}

/** Exactly six of them, for ids that people see in their notes. */
export function randomShortId(): string {
  return Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36)).join('');
}
