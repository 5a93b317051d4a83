/** What the host sends: an answer to a request, whose `result` is JSON text, or a push. */
export type HostMessage =
  | { readonly id: number; readonly ok: boolean; readonly result: string }
  | { readonly member: string; readonly value?: unknown };

const retryMs = 500;

/**
 * Takes the messages of a connection, each in a task of its own. What came before and what is missed during a break comes
 * too. A connection has one listener.
 */
export function listenToHost(token: string, onMessage: (message: HostMessage) => void): void {
  let seen = 0;
  const open = () => {
    const address = `ws://${location.host}/host/pushes?token=${encodeURIComponent(token)}&seen=${seen}`;
    const socket = new WebSocket(address);
    socket.onmessage = ({ data }) => {
      const { number, ...message } = JSON.parse(data);
      seen = number;
      onMessage(message);
    };
    socket.onclose = () => setTimeout(open, retryMs);
  };
  open();
}
