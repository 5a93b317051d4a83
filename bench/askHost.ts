import type { Page } from 'playwright';

/** The body of a question to the host, as the page sends it. Opens a connection of its own. */
export async function questionFrom(page: Page, method: string, ...args: readonly unknown[]): Promise<string> {
  const token = await page.evaluate(async () => (await (await fetch('./host/session')).json()).bridgeToken);
  return JSON.stringify({ token, method, args });
}

/** Asks the host alone, on the route that the page takes. Gives the milliseconds until the answers are read. */
export function answerTime(page: Page, questions: readonly string[]): Promise<number> {
  return page.evaluate((questions) => {
    const start = performance.now();
    for (const question of questions) {
      const request = new XMLHttpRequest();
      request.open('POST', './host/call', false);
      request.send(question);
      JSON.parse(request.responseText);
    }
    return performance.now() - start;
  }, questions);
}
