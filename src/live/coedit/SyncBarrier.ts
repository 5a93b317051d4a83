/** Whoever is silent for this long is not waited for again before they are heard. */
const silenceMs = 5000;
/** Whoever goes on talking may have missed the call. */
const longestCallMs = 15_000;

/** Who is waited for. A session that is still joining leaves newcomers out, since they wait for it. */
export type Awaited = 'all' | 'earlier';

interface Member {
  /** Whether it was in the room first. */
  readonly isEarlier: boolean;
  /** Whether it writes in the shared text. One who is still joining may yet bring edits along. */
  isBound: boolean;
  /** Whether it has answered somebody who asked for edits. */
  hasAnswered: boolean;
  heardAt: number;
}

interface Call {
  readonly who: Awaited;
  readonly begunAt: number;
  readonly answered: Set<string>;
  timer: ReturnType<typeof setTimeout> | undefined;
  /** Those who have asked for edits meanwhile. */
  readonly requesters: Set<string>;
  readonly onComplete: (requesters: string[]) => void;
}

/**
 * Tells when all that the others have written up to now is here, however slow the connection is. The caller sends a token,
 * a hash of no text, and asks for missing edits. Everybody answers that with the edits and then with all hashes they have
 * been told of, so a list that holds the token comes behind all that its sender had written when the call began.
 */
export class SyncBarrier {
  readonly #members = new Map<string, Member>();
  readonly #waitsByToken = new Map<string, Call>();
  /** Of those who were in the room first only the number is known, until they say something. */
  #unheard = 0;

  /** The other connections in the room. */
  get members(): string[] {
    return [...this.#members.keys()];
  }

  get isAlone(): boolean {
    return this.#members.size + this.#unheard === 0;
  }

  /** Whether somebody who was in the room first is there and has been heard. */
  get hasEarlierPeer(): boolean {
    return [...this.#members.values()].some(({ isEarlier }) => isEarlier);
  }

  /** Whether all others have told which edits they have. */
  get hasAllAnswers(): boolean {
    return this.#unheard === 0 && [...this.#members.values()].every(({ hasAnswered }) => hasAnswered);
  }

  /** `onComplete` runs when all have answered, have left, or have stayed silent for too long. */
  begin(token: string, who: Awaited, onComplete: Call['onComplete']): void {
    const begunAt = Date.now();
    const call = {
      who,
      begunAt,
      answered: new Set<string>(),
      requesters: new Set<string>(),
      timer: undefined,
      onComplete,
    };
    this.#waitsByToken.set(token, call);
    this.#giveTime(call);
  }

  onOwnJoin(others: number): void {
    this.#members.clear();
    this.#unheard = others;
  }

  onJoined(conn: string): void {
    this.#members.set(conn, { isEarlier: false, isBound: false, hasAnswered: false, heardAt: Date.now() });
    for (const call of this.#waitsByToken.values()) if (call.who === 'all') this.#giveTime(call);
  }

  onLeft(conn: string): void {
    this.onHeard(conn);
    this.#members.delete(conn);
    for (const { answered } of this.#waitsByToken.values()) answered.delete(conn);
    this.#review();
  }

  onHeard(conn: string): Member {
    if (!this.#members.has(conn) && this.#unheard > 0) this.#unheard--;
    const member = this.#members.get(conn) ?? { isEarlier: true, isBound: false, hasAnswered: false, heardAt: 0 };
    this.#members.set(conn, member);
    member.heardAt = Date.now();
    return member;
  }

  onEdits(conn: string): void {
    this.onHeard(conn).hasAnswered = true;
  }

  onRequest(conn: string): void {
    for (const { requesters } of this.#waitsByToken.values()) requesters.add(conn);
  }

  onHashes(conn: string, hashes: readonly string[]): void {
    for (const hash of hashes) this.#waitsByToken.get(hash)?.answered.add(conn);
    this.#review();
  }

  /** Only a bound session sends its caret, and after the edits that it has brought along. */
  onCaret(conn: string): void {
    this.onHeard(conn).isBound = true;
    this.#review();
  }

  /** Nobody will answer any more. Those who wait go on once the closing is over. */
  close(): void {
    this.onOwnJoin(0);
    if (this.#waitsByToken.size > 0) setTimeout(() => this.#review());
  }

  #giveTime(call: Call): void {
    clearTimeout(call.timer);
    call.timer = setTimeout(() => {
      const now = Date.now();
      for (const conn of this.#missingFrom(call)) {
        const { heardAt = 0 } = this.#members.get(conn) ?? {};
        if (now - heardAt >= silenceMs || now - call.begunAt >= longestCallMs) this.#members.delete(conn);
      }
      this.#unheard = 0;
      this.#giveTime(call);
      this.#review();
    }, silenceMs);
  }

  #missingFrom({ who, answered }: Call): string[] {
    return [...this.#members]
      .filter(([conn, { isEarlier, isBound }]) => (who === 'all' || isEarlier) && !(isBound && answered.has(conn)))
      .map(([conn]) => conn);
  }

  #review(): void {
    for (const [token, call] of [...this.#waitsByToken]) {
      if (this.#unheard > 0 || this.#missingFrom(call).length > 0) continue;
      clearTimeout(call.timer);
      if (this.#waitsByToken.delete(token)) call.onComplete([...call.requesters]);
    }
  }
}
