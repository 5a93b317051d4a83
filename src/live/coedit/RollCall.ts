/** Whoever doesn't answer in this time is not waited for again before they are heard. */
const answerTimeoutMs = 5000;

/** Who is waited for. A session that is still joining leaves newcomers out, since they wait for it. */
export type Called = 'all' | 'elders';

interface Member {
  /** Whether it was in the room first. */
  readonly isElder: boolean;
  /** Whether it writes in the shared text. One who is still joining may yet bring edits along. */
  isBound: boolean;
}

interface Call {
  readonly who: Called;
  readonly answered: Set<string>;
  timer: ReturnType<typeof setTimeout> | undefined;
  /** Those who have asked for edits meanwhile. */
  readonly askers: Set<string>;
  readonly goOn: (askers: string[]) => void;
}

/**
 * Tells when all that the others have written up to now is here, however slow the connection is. The caller sends a mark,
 * a hash of no text, and asks for missing edits. Everybody answers that with the edits and then with all hashes they have
 * been told of, so a list that holds the mark comes behind all that its sender had written when the call began.
 */
export class RollCall {
  readonly #members = new Map<string, Member>();
  readonly #callsByMark = new Map<string, Call>();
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
  get hasLiveElder(): boolean {
    return [...this.#members.values()].some(({ isElder }) => isElder);
  }

  /** `goOn` runs when all have answered, have left, or have stayed silent for too long. */
  begin(mark: string, who: Called, goOn: Call['goOn']): void {
    const call = { who, answered: new Set<string>(), askers: new Set<string>(), timer: undefined, goOn };
    this.#callsByMark.set(mark, call);
    this.#giveTime(call);
  }

  onOwnJoin(others: number): void {
    this.#members.clear();
    this.#unheard = others;
  }

  onJoined(conn: string): void {
    this.#members.set(conn, { isElder: false, isBound: false });
    for (const call of this.#callsByMark.values()) if (call.who === 'all') this.#giveTime(call);
  }

  onLeft(conn: string): void {
    this.onHeard(conn);
    this.#members.delete(conn);
    for (const { answered } of this.#callsByMark.values()) answered.delete(conn);
    this.#review();
  }

  onHeard(conn: string): Member {
    if (!this.#members.has(conn) && this.#unheard > 0) this.#unheard--;
    const member = this.#members.get(conn) ?? { isElder: true, isBound: false };
    this.#members.set(conn, member);
    return member;
  }

  onRequest(conn: string): void {
    for (const { askers } of this.#callsByMark.values()) askers.add(conn);
  }

  onHashes(conn: string, hashes: readonly string[]): void {
    for (const hash of hashes) this.#callsByMark.get(hash)?.answered.add(conn);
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
    if (this.#callsByMark.size > 0) setTimeout(() => this.#review());
  }

  #giveTime(call: Call): void {
    clearTimeout(call.timer);
    call.timer = setTimeout(() => {
      for (const conn of this.#missingFrom(call)) this.#members.delete(conn);
      this.#unheard = 0;
      this.#review();
    }, answerTimeoutMs);
  }

  #missingFrom({ who, answered }: Call): string[] {
    return [...this.#members]
      .filter(([conn, { isElder, isBound }]) => (who === 'all' || isElder) && !(isBound && answered.has(conn)))
      .map(([conn]) => conn);
  }

  #review(): void {
    for (const [mark, call] of [...this.#callsByMark]) {
      if (this.#unheard > 0 || this.#missingFrom(call).length > 0) continue;
      clearTimeout(call.timer);
      if (this.#callsByMark.delete(mark)) call.goOn([...call.askers]);
    }
  }
}
