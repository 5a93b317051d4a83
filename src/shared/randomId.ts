/** Up to eight random characters, 0-9 and a-z. Tells things apart within one page, guards nothing. */
export function randomId(): string {
  return Math.random().toString(36).slice(2, 10);
}

/** Exactly six of them, for ids that people see in their notes. */
export function randomShortId(): string {
  return Array.from({ length: 6 }, () => Math.floor(Math.random() * 36).toString(36)).join('');
}

/** Version 4. `crypto.randomUUID` exists in secure contexts only, and a web view's page may be none. Guards nothing either. */
export function randomUuid(): string {
  return 'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, (place) =>
    Math.floor(place === 'x' ? Math.random() * 16 : 8 + Math.random() * 4).toString(16),
  );
}
