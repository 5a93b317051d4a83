import { randomUUID } from 'node:crypto';
import { failure } from '../core/failures';
import type { Connection, Host, Person } from '../core/host';
import { LargeAnswers } from './largeAnswers';
import { PageMessages } from './pageMessages';
import type { PushSocket } from './pushSocket';

/** A page that hasn't listened for this long is gone. */
const forgottenMs = 600_000;

interface OpenPage {
  readonly connection: Connection;
  readonly messages: PageMessages;
  readonly answers: LargeAnswers;
  expiry?: NodeJS.Timeout;
}

/** The pages that use the host, each known by a token that nobody can guess. */
export class OpenPages {
  private readonly pages = new Map<string, OpenPage>();

  constructor(private readonly host: Host) {}

  open(person: Person): { readonly token: string; readonly connection: Connection } {
    const token = randomUUID();
    const messages = new PageMessages();
    const connection = this.host.connect(person, (member, value) => messages.send({ member, value }));
    this.pages.set(token, { connection, messages, answers: new LargeAnswers() });
    this.expire(token);
    return { token, connection };
  }

  has(token: string): boolean {
    return this.pages.has(token);
  }

  get(token: string): OpenPage {
    const page = this.pages.get(token);
    if (page) return page;
    throw failure('the preview was started anew. Copy what you typed, then reload the page.');
  }

  /** Sends what the page hasn't seen, and from now on everything as it happens. `open` gets what to do at the end. */
  listen(token: string, seen: number, open: (onClose: () => void) => PushSocket): void {
    const { messages, expiry } = this.get(token);
    clearTimeout(expiry);
    const socket = open(() => {
      if (messages.closed(socket)) this.expire(token);
    });
    messages.open(socket, seen);
  }

  /** Ends all connections. */
  close(): void {
    for (const { connection, messages, expiry } of this.pages.values()) {
      clearTimeout(expiry);
      messages.close();
      connection.close();
    }
    this.pages.clear();
  }

  private expire(token: string): void {
    const page = this.pages.get(token);
    if (!page) return;
    page.expiry = setTimeout(() => {
      page.connection.close();
      this.pages.delete(token);
    }, forgottenMs).unref();
  }
}
