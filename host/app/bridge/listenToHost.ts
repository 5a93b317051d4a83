/** What the host sends: an answer to a request, whose `result` is JSON text, or a push. */
export type HostMessage =
  | { readonly id: number; readonly ok: boolean; readonly result: string }
  | { readonly member: string; readonly value?: unknown };

const retryMs = 500;

/**
 * Takes the messages of a connection, each in a task of its own, until the returned function is called. What came before
 * and what is missed during a break comes too. A connection has one listener.
 */
export function listenToHost(token: string, onMessage: (message: HostMessage) => void): () => void {
  let socket: WebSocket;
  let retry: number | undefined;
  let seen = 0;
  const open = () => {
    socket = new WebSocket(`ws://${location.host}/host/pushes?token=${encodeURIComponent(token)}&seen=${seen}`);
    socket.onmessage = ({ data }) => {
      const { number, ...message } = JSON.parse(data);
      seen = number;
      onMessage(message);
    };
    socket.onclose = () => {
      retry = window.setTimeout(open, retryMs);
    };
  };
  open();
  return () => {
    window.clearTimeout(retry);
    socket.onclose = null;
    socket.close();
  };
}
