/** Up to eight random characters, 0-9 and a-z. Tells things apart within one page, guards nothing. */
export function randomId(): string {
  return Math.random().toString(36).slice(2, 10);
}
