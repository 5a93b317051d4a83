import { randomUUID } from 'node:crypto';
import { failure } from '../core/failures';
import { type Connection, type Host, type Person, type SetUpArea, setUpAreas } from '../core/host';
import { LargeAnswers } from './largeAnswers';
import { PageMessages } from './pageMessages';
import type { PushSocket } from './pushSocket';

/** A page that hasn't listened for this long is gone. */
const forgottenMs = 600_000;

const people = ['first', 'second'] as const;

interface OpenPage {
  readonly connection: Connection;
  readonly messages: PageMessages;
  readonly answers: LargeAnswers;
  expiry?: NodeJS.Timeout;
}

/**
 * The pages that use the host, each known by its token. Whether it is a page of ours that asks is known before: the token
 * says which, and what it needs to go on after the server was started anew, or forgot it in a long sleep.
 */
export class OpenPages {
  private readonly pages = new Map<string, OpenPage>();

  /** `vault` tells vaults apart: a page never goes on with the files of another one. */
  constructor(
    private readonly host: Host,
    private readonly vault: string,
  ) {}

  open(person: Person, notSetUp: readonly SetUpArea[]): { readonly token: string; readonly connection: Connection } {
    const token = [this.vault, person ?? '', notSetUp.join('-'), randomUUID()].join('.');
    return { token, connection: this.connect(token, false).connection };
  }

  /** Whether it is the token of a page that shows this vault. */
  isOurs(token: string): boolean {
    return token.startsWith(`${this.vault}.`);
  }

  get(token: string): OpenPage {
    if (!this.isOurs(token)) {
      throw failure('the preview shows another folder now. Copy what you typed, then reload the page.');
    }
    return this.pages.get(token) ?? this.connect(token, true);
  }

  /** Sends what the page hasn't seen, and from now on everything as it happens. `open` gets what to do at the end. */
  listen(token: string, seen: number, open: (onClose: () => void) => PushSocket): void {
    const { connection, messages, expiry } = this.get(token);
    clearTimeout(expiry);
    // The page may have noticed a break before the server did.
    if (messages.isOpen) connection.interrupt();
    const socket = open(() => {
      if (!messages.closed(socket)) return;
      connection.interrupt();
      this.expire(token);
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

  private connect(token: string, isBack: boolean): OpenPage {
    const [, as, areas = ''] = token.split('.');
    const person = people.find((name) => name === as) ?? null;
    const notSetUp = setUpAreas.filter((area) => areas.split('-').includes(area));
    const messages = new PageMessages();
    const connection = this.host.connect(person, (member, value) => messages.send({ member, value }), isBack, notSetUp);
    const page = { connection, messages, answers: new LargeAnswers() };
    this.pages.set(token, page);
    this.expire(token);
    return page;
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
