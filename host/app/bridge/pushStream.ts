/** What the server sends: an answer to a request, or a push. */
type Message =
  | { readonly id: number; readonly ok: boolean; readonly result: string }
  | { readonly member: string; readonly value?: unknown };

/**
 * Delivers answers and pushes to the page, each in a task of its own. After a break the browser asks again for what it
 * missed.
 */
export function openPushStream(token: string): void {
  const stream = new EventSource(`/host/pushes?token=${encodeURIComponent(token)}`);
  stream.onmessage = ({ data }) => {
    const message: Message = JSON.parse(data);
    if ('id' in message) answerPage(message.id, message.ok, message.result);
    else Reflect.get(window, 'orvuContent')[message.member](message.value);
  };
}

/** Hands the page the answer to one of its requests. `result` is JSON text. */
export function answerPage(id: number, ok: boolean, result: string): void {
  Reflect.get(window, '__orvuResolve')(id, ok, result);
}
