import type { ServerResponse } from 'node:http';

/** While a page listens, older messages than this have arrived. */
const keptMs = 60_000;

interface Message {
  readonly number: number;
  readonly sentAt: number;
  readonly text: string;
}

/**
 * What goes to one page, in order: pushes and the answers to its requests. The stream may begin late and break; the
 * browser then names the last message it saw and gets the rest.
 */
export class PageMessages {
  private kept: Message[] = [];
  private last = 0;
  private stream: ServerResponse | null = null;

  send(message: object): void {
    const number = ++this.last;
    const text = `id: ${number}\ndata: ${JSON.stringify(message)}\n\n`;
    this.kept.push({ number, sentAt: Date.now(), text });
    this.stream?.write(text);
    if (this.stream) this.kept = this.kept.filter(({ sentAt }) => Date.now() - sentAt < keptMs);
  }

  /** `seen` is the number of the last message that arrived. `onClose` is called when the page has stopped listening. */
  open(response: ServerResponse, seen: number, onClose: () => void): void {
    this.stream?.end();
    this.stream = response;
    response.writeHead(200, { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' });
    response.write('retry: 200\n\n');
    for (const { number, text } of this.kept) if (number > seen) response.write(text);
    response.on('close', () => {
      if (this.stream !== response) return;
      this.stream = null;
      onClose();
    });
  }
}
