/** What the host sends: an answer to a request, whose `result` is JSON text, or a push. */
export type HostMessage =
  | { readonly id: number; readonly ok: boolean; readonly result: string }
  | { readonly member: string; readonly value?: unknown };

const retryMs = 500;

let isAway = false;

/** Whether the connection is broken at the moment: the server stopped, or knows this page no more. */
export function isHostAway(): boolean {
  return isAway;
}

/**
 * Takes the messages of a connection, each in a task of its own. What came before and what is missed during a break comes
 * too. A connection has one listener. `onBreak` is told when a break begins, and when it is over.
 */
export function listenToHost(
  token: string,
  onMessage: (message: HostMessage) => void,
  onBreak?: (isOver: boolean) => void,
): void {
  let seen = 0;
  const open = () => {
    const address = new URL(`./host/pushes?token=${encodeURIComponent(token)}&seen=${seen}`, location.href);
    address.protocol = 'ws:';
    const socket = new WebSocket(address);
    socket.onmessage = ({ data }) => {
      const { number, ...message } = JSON.parse(data);
      seen = number;
      onMessage(message);
    };
    socket.onopen = () => {
      if (isAway) onBreak?.(true);
      isAway = false;
    };
    socket.onclose = () => {
      if (!isAway) onBreak?.(false);
      isAway = true;
      setTimeout(open, retryMs);
    };
  };
  open();
}
