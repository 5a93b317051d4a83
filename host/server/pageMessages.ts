import type { PushSocket } from './pushSocket';

/** While a page listens, older messages than this have arrived. */
const keptMs = 60_000;

interface Message {
  readonly number: number;
  readonly sentAt: number;
  readonly text: string;
}

/**
 * What goes to one page, in order: pushes and the answers to its requests. The page may begin to listen late and may
 * lose its connection; it then names the last message it saw and gets the rest.
 */
export class PageMessages {
  private kept: Message[] = [];
  /** Pages outlive a server, and take no number twice: those of the next one go on above. */
  private last = Date.now();
  private socket: PushSocket | null = null;

  get isOpen(): boolean {
    return this.socket !== null;
  }

  send(message: object): void {
    const number = ++this.last;
    const text = JSON.stringify({ number, ...message });
    this.kept.push({ number, sentAt: Date.now(), text });
    if (!this.socket) return;
    this.socket.send(text);
    this.kept = this.kept.filter(({ sentAt }) => Date.now() - sentAt < keptMs);
  }

  /** Sends what came after the message `seen`, and from now on everything as it happens. */
  open(socket: PushSocket, seen: number): void {
    this.socket?.close();
    this.socket = socket;
    for (const { number, text } of this.kept) if (number > seen) socket.send(text);
  }

  close(): void {
    this.socket?.close();
  }

  /** Answers false when the page listens on another socket already. */
  closed(socket: PushSocket): boolean {
    if (this.socket !== socket) return false;
    this.socket = null;
    return true;
  }
}
