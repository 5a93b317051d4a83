import type { EditorView } from '@codemirror/view';
import { errorText } from '../../bridge/hostErrors';
import type { LiveEvent } from '../../bridge/liveEvents';
import { sha256Hex } from '../../bridge/sha256';
import { fileVersionsOf, reviewFile } from '../../editor/autosave/autosave';
import type { CoeditHooks } from '../../editor/autosave/coeditHooks';
import { diffWords } from '../../shared/text/lineDiff';
import { mergeText } from '../../shared/text/mergeText';
import { haveSameParts } from '../../shared/text/textParts';
import { liveState } from '../presence/liveRooms';
import { bindEditor, unbindEditor } from './editorBinding';
import { type JoinedRoom, leaveRoom } from './noteRoom';
import { ownAwarenessState } from './ownAwareness';
import { RoomMessages } from './roomMessages';
import { SharedNote } from './SharedNote';
import { adoptRoomText, hasEarlierPeer, seedFromNote, seedingDecision } from './seedText';
import { applyFileChanges } from './sharedText';

const seedTickMs = 100;
const askAgainMs = 1000;
const longestSeedWaitMs = 30_000;
const longestAnswerMs = 5000;
const resyncIntervalMs = 20_000;
/** Roll calls for one file, however often others ask in between. */
const waitLimit = 8;

/** Who keeps the sessions. */
export interface SessionRegistry {
  /** Joins the room of a note, for the session that the note has by then. */
  join(path: string): void;
  /** The session can't go on. The registry closes it. */
  onFailure(session: CoeditSession): void;
  onClosed(session: CoeditSession): void;
}

/**
 * One note that several people write: joins its room, agrees with the others on one text, and binds the note's editors
 * to it. Until then, and after it is closed, they edit and save as in any note. While the connection is away, they write on
 * in the same document.
 */
export class CoeditSession {
  readonly #views = new Set<EditorView>();
  readonly #openedAt = Date.now();
  #phase: 'away' | 'joining' | 'seeding' | 'bound' | 'closed' = 'away';
  /** What the editors are bound to. Null until the first agreement. */
  #note: SharedNote | null = null;
  /** Of the room, or the next one. Until all agree on one text, their note gathers what the others have. */
  #messages = new RoomMessages(new SharedNote());
  #conn: string | null = null;
  /** Whether the join is confirmed and the socket still open. */
  #joined = false;
  /** How many were in the room before. */
  #earlierPeerCount = 0;
  /** See `#askEarlierPeers`. */
  #earlierPeers: 'not asked' | 'asked' | 'heard' = 'not asked';
  #stepAt = 0;
  #askedAt = 0;
  /** That of the phase: the tick of seeding, or the next resync. */
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    public path: string,
    private readonly registry: SessionRegistry,
  ) {}

  /** Asks to join the note's room, unless that is done. Never fails: a refusal goes to the registry. */
  enter(): void {
    if (this.#phase !== 'away') return;
    this.#phase = 'joining';
    this.#earlierPeers = 'not asked';
    this.registry.join(this.path);
  }

  /**
   * The connection is gone, or the note has another path and with it another room. The editors go on in the shared text: with
   * the same document every letter stays the one it was, and can still be undone. False when there is nothing to keep yet.
   */
  leave(path = this.path): boolean {
    if (!this.#note) return false;
    const { awareness } = this.#note;
    if (this.#phase === 'bound') this.#note.startAlone();
    const caret = awareness.getLocalState();
    this.path = path;
    this.#leaveRoom();
    awareness.setLocalState(caret);
    this.#messages = new RoomMessages(new SharedNote());
    this.#phase = 'away';
    this.#joined = false;
    this.#conn = null;
    return true;
  }

  /** The page is in the room of the note. */
  onRoom({ id, events }: JoinedRoom): void {
    this.#messages.room = id;
    for (const event of events) this.onEvent(event);
  }

  /** Whether it is in a room, or waits for one. */
  get isEntered(): boolean {
    return this.#phase !== 'away' && this.#phase !== 'closed';
  }

  /** Whether its text is in a shared document. */
  get isShared(): boolean {
    return this.#note !== null;
  }

  addView(view: EditorView): void {
    if (this.#views.has(view)) return;
    this.#views.add(view);
    if (this.#note) this.#bind(view, this.#note);
  }

  /** The editor is being destroyed. The session closes with its last one. */
  removeView(view: EditorView): void {
    if (!this.#views.delete(view)) return;
    unbindEditor(view, false);
    if (this.#views.size === 0) this.close();
  }

  onSocket(state: unknown): void {
    if (state !== 'open') this.#joined = false;
  }

  /** News of other rooms is ignored. */
  onEvent({ type, room, self, conn, peers = 1, from, data, code }: LiveEvent): void {
    if (room !== this.#messages.room) return;
    if (type === 'joined' && !self) this.#welcome(conn);
    else if (type === 'joined' && conn) this.#onJoined(conn, peers);
    else if (type === 'left' && conn) this.#onLeft(conn);
    else if (type === 'eph' && from && data) this.#messages.receive(from, data);
    else if (type === 'error' && (code === 'no_access' || code === 'bad_room')) this.registry.onFailure(this);
  }

  close(): void {
    if (this.#phase === 'closed') return;
    this.#leaveRoom();
    this.#phase = 'closed';
    for (const view of this.#views) unbindEditor(view, this.#note !== null);
    this.#views.clear();
    this.registry.onClosed(this);
    this.#note?.destroy();
  }

  #leaveRoom(): void {
    const { room, note } = this.#messages;
    clearTimeout(this.#timer);
    this.#messages.close();
    leaveRoom(room);
    if (note !== this.#note) note.destroy();
  }

  #onJoined(conn: string, peers: number): void {
    this.#conn = conn;
    this.#joined = true;
    this.#earlierPeerCount = peers - 1;
    this.#messages.barrier.onOwnJoin(peers - 1);
    this.#greet();
    if (this.#phase === 'bound') this.#messages.sendHashes();
    if (this.#phase !== 'joining') return;
    this.#phase = 'seeding';
    this.#stepAt = Date.now();
    this.#askedAt = this.#stepAt;
    this.#after(seedTickMs, () => this.#seedTick());
  }

  #welcome(conn: string | undefined): void {
    if (conn) this.#messages.barrier.onJoined(conn);
    this.#greet();
  }

  #onLeft(conn: string): void {
    this.#messages.forget(conn);
    if (this.#phase === 'bound') this.#note?.startAlone();
  }

  #greet(): void {
    this.#messages.sendStep1();
    this.#messages.sendAwareness();
  }

  #seedTick(): void {
    const decision =
      this.#note && this.#messages.barrier.isAlone && !this.#messages.remoteSeen
        ? 'local'
        : seedingDecision({
            elapsed: Date.now() - this.#stepAt,
            remote: this.#messages.remoteSeen,
            partial: this.#messages.hasGaps,
            earlierPeer: this.#earlierPeerCount > 0 || hasEarlierPeer(this.path, this.#conn, this.#openedAt),
          });
    const [view] = this.#views;
    if (decision === 'wait' || !view) this.#keepWaiting();
    else if (decision === 'local' ? this.#isTooEarlyToSeed() : this.#askEarlierPeers(view)) this.#keepWaiting();
    else this.#tryToAgree(view, decision);
  }

  /**
   * Who was there first and answers has a text on its way, or is about to seed. Two different seeds double the note.
   * Of an empty note nothing comes but its hash. Who came later may have a text as well, after waiting in vain for this one.
   */
  #isTooEarlyToSeed(): boolean {
    const { barrier, note } = this.#messages;
    const isEmpty = note.recentHashes.has(sha256Hex(''));
    const elapsed = Date.now() - this.#stepAt;
    if (barrier.hasEarlierPeer && !isEmpty) return elapsed < longestSeedWaitMs;
    return !barrier.hasAllAnswers && elapsed < longestAnswerMs;
  }

  /**
   * What only this editor seems to have may be on its way from another, or have been taken from the file there: it would
   * stand twice. True until all have answered.
   */
  #askEarlierPeers(view: EditorView): boolean {
    if (this.#earlierPeers === 'heard' || this.#messages.barrier.isAlone) return false;
    if (!this.#note && view.state.doc.toString() === this.#messages.note.text.toString()) return false;
    if (this.#earlierPeers === 'not asked')
      this.#messages.waitForPeers('earlier', () => (this.#earlierPeers = 'heard'));
    this.#earlierPeers = 'asked';
    return true;
  }

  #keepWaiting(): void {
    if ((this.#messages.remoteSeen || this.#earlierPeerCount > 0) && Date.now() - this.#askedAt > askAgainMs) {
      this.#askedAt = Date.now();
      this.#messages.sendStep1();
    }
    this.#after(seedTickMs, () => this.#seedTick());
  }

  /** The editor goes on with its own text where that can't be kept otherwise. The registry tries again later. */
  #tryToAgree(view: EditorView, source: 'remote' | 'local'): void {
    try {
      this.#agreeOnText(view, source);
    } catch (error) {
      console.warn(`orvu: could not take a shared text: ${errorText(error)}`);
      this.registry.onFailure(this);
    }
  }

  #agreeOnText(view: EditorView, source: 'remote' | 'local'): void {
    const kept = this.#note;
    this.#phase = 'bound';
    const isSame = kept !== null && (source === 'local' || this.#canGoOnWith(kept));
    const fileBase = isSame ? this.#goOnWith(kept) : this.#beginAnew(view, source);
    for (const view of this.#views) reviewFile(view, fileBase);
    this.#keepInStep();
  }

  /**
   * Yjs joins two states of one document exactly. Not so where words have gone from one side to the other through the file
   * meanwhile, since both have them as their own; and what both have put in the place of the same words would run together.
   * Either shows when the texts are merged, too.
   */
  #canGoOnWith(kept: SharedNote): boolean {
    const { note } = this.#messages;
    // A version from before the break must have come to them once more.
    const lastBefore = (hash: string) => (kept.recentHashes.has(hash) ? kept.recentHashes.list().at(-1) : undefined);
    if ([...kept.savedAway].some((hash) => note.recentHashes.has(hash, lastBefore(hash)))) return false;
    const common = kept.textInCommon(note);
    const [own, others] = [kept.text.toString(), note.text.toString()];
    if (common === '') return own + others === '';
    const merged = mergeText(common, own, others);
    return merged !== null && haveSameParts(merged, kept.textJoinedWith(note));
  }

  #goOnWith(note: SharedNote): undefined {
    this.#messages.goOnWith(note);
    for (const hash of note.savedAway) note.recentHashes.add(hash);
    this.#messages.sendHashes();
    this.#greet();
  }

  /** Takes the room's document, or seeds it. Answers the text from which the file is to be merged, if it is yet to be. */
  #beginAnew(view: EditorView, source: 'remote' | 'local'): string | undefined {
    const { path } = this;
    const { note } = this.#messages;
    const editorText = view.state.doc.toString();
    const { own, past } = fileVersionsOf(view);
    const [savedText = editorText] = own;
    const wasKnown = (saved: string) => note.recentHashes.has(sha256Hex(saved));
    const base = own.find(wasKnown);
    const fileBase = past.find(wasKnown);
    const ownNote = { path, editorText, savedText, base, fileBase };
    let left: ReturnType<typeof adoptRoomText> = 'nothing';
    let older: readonly string[];
    if (source === 'remote') {
      left = adoptRoomText(note, ownNote, this.#note?.baseWith(note.text.toString(), base ?? savedText));
      older = own.slice(1, own.indexOf(base ?? savedText));
    } else {
      seedFromNote(note, ownNote);
      older = [...own.slice(1), ...past.slice(Math.max(0, past.indexOf(own.at(-1) ?? savedText)) + 1)];
    }
    // Else somebody who has found one of them in the file would merge it once more.
    if (left === 'nothing') for (const version of [savedText, ...older].reverse()) this.#remember(version);
    note.awareness.setLocalState(ownAwarenessState(path));
    for (const view of this.#views) this.#bind(view, note);
    this.#note?.destroy();
    this.#note = note;
    note.recentHashes.add(sha256Hex(note.text.toString()));
    return left === 'file' ? fileBase : undefined;
  }

  #bind(view: EditorView, note: SharedNote): void {
    const hooks: CoeditHooks = {
      active: () => this.#phase === 'bound' && this.#joined && liveState.peek() === 'open',
      known: (text, since) => this.#knows(text, since),
      askOthers: (text, since, onAnswered) => this.#askOthers(text, since, onAnswered),
      remember: (text, joinedWith) => this.#remember(text, joinedWith),
      merge: note.merge,
      apply: (text) => applyFileChanges(note.text, diffWords(note.text.toString(), text)),
      stopCapturing: () => note.undo.stopCapturing(),
    };
    bindEditor(view, note, hooks);
  }

  /** Fetches whatever was lost on the way. */
  #keepInStep(): void {
    this.#after(resyncIntervalMs, () => {
      if (!this.#messages.barrier.isAlone) this.#messages.sendStep1();
      this.#keepInStep();
    });
  }

  /** With edits missing, a hash doesn't show that its text is here: the next save would take those edits out of the file. */
  #knows(text: string, since?: string): boolean {
    const { hasGaps, note } = this.#messages;
    const hash = sha256Hex(text);
    const { recentHashes } = this.#note ?? note;
    const isKnown = !hasGaps && recentHashes.has(hash, since === undefined ? since : sha256Hex(since));
    return isKnown;
  }

  /**
   * Several may have found the same file, and the one whose id comes first goes ahead. Its call has ended, and its merge is
   * here, after two own calls during which it asked nothing: the first brings all answers to it, the second what followed.
   */
  #askOthers(text: string, since: string | undefined, onAnswered: (isFirst: boolean) => void): boolean {
    const { barrier } = this.#messages;
    const isAhead = (conn: string) => conn < (this.#conn ?? '');
    const isFirst = !barrier.members.some(isAhead);
    const ask = (calls: number, quietCalls: number): boolean => {
      if (quietCalls === (isFirst ? 1 : 2) || calls === waitLimit || barrier.isAlone || this.#knows(text, since))
        return false;
      this.#messages.waitForPeers('all', (requesters) => {
        if (!ask(calls + 1, requesters.some(isAhead) ? 0 : quietCalls + 1)) onAnswered(isFirst);
      });
      return true;
    };
    return ask(0, 0);
  }

  /** Never fails: a page that is being left can't ask for the hash any more, yet it saves. */
  #remember(text: string, joinedWith?: string): void {
    try {
      const hash = sha256Hex(text);
      if (joinedWith !== undefined) {
        this.#messages.note.recentHashes.addWith(sha256Hex(joinedWith), hash);
      } else if (this.#phase === 'bound') {
        if (this.#messages.note.recentHashes.add(hash)) this.#messages.sendHashes([hash]);
      } else {
        this.#note?.savedAway.add(hash);
      }
    } catch (error) {
      console.warn(`orvu: could not tell of a saved text: ${errorText(error)}`);
    }
  }

  #after(ms: number, work: () => void): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(work, ms);
  }
}
