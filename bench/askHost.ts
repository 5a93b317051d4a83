/** Runs in a page: asks the host as the page does, but without the page. Gives the milliseconds that it took. */
export async function hostAnswerTime(
  questions: readonly (readonly [method: string, ...args: unknown[]])[],
): Promise<number> {
  const { bridgeToken: token } = await (await fetch('/host/session')).json();
  const start = performance.now();
  for (const [method, ...args] of questions) {
    const request = new XMLHttpRequest();
    request.open('POST', '/host/call', false);
    request.send(JSON.stringify({ token, method, args }));
    JSON.parse(request.responseText);
  }
  return performance.now() - start;
}
