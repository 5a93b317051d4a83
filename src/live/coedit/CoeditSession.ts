import type { EditorView } from '@codemirror/view';
import { Awareness } from 'y-protocols/awareness';
import * as Y from 'yjs';
import { errorText } from '../../bridge/hostErrors';
import { type LiveEvent, liveDocJoin, liveDocLeave } from '../../bridge/liveEvents';
import { sha256Hex } from '../../bridge/sha256';
import { reviewFile, savedVersionsOf } from '../../editor/autosave/autosave';
import type { CoeditHooks } from '../../editor/autosave/coeditHooks';
import { diffLines } from '../../shared/text/lineDiff';
import { liveState } from '../presence/liveRooms';
import { bindEditor, unbindEditor } from './editorBinding';
import { FreshDeletions } from './FreshDeletions';
import { mergeText, mergeWithoutRoom } from './mergeText';
import { ownAwarenessState } from './ownAwareness';
import { RoomMessages } from './roomMessages';
import { adoptRoomText, hasEarlierPeer, type LeftNote, seedFromNote, seedingDecision } from './seedText';
import { applyFileChanges, applyTextChanges, sharedTextName } from './sharedText';
import { keepTaskMarksSingle } from './taskMarks';

const seedTickMs = 100;
const askAgainMs = 1000;
const longestSeedWaitMs = 30_000;
const joinWatchdogMs = 5000;
const joinTryLimit = 2;
const resyncIntervalMs = 20_000;
/** Roll calls for one file, however often others ask in between. */
const waitLimit = 8;

/** Who keeps the sessions. */
export interface SessionRegistry {
  /** What a session left when the connection went: the next one merges from there. */
  readonly leftByPath: Map<string, LeftNote>;
  /** From now on the events of this room are the session's. */
  onRoom(session: CoeditSession, room: string): void;
  /** The session can't go on. The registry closes it. */
  onFailure(session: CoeditSession): void;
  /** The session can't go on, but another one can take its place at once. */
  onReplaced(session: CoeditSession): void;
  onClosed(session: CoeditSession): void;
}

/**
 * One note that several people write: joins its room, agrees with the others on one text, and binds the note's editors
 * to it. Until then, and after it is closed, they edit and save as in any note.
 */
export class CoeditSession {
  static readonly mergeWithoutRoom = mergeWithoutRoom;
  /** It keeps what was deleted: a file may still have it. */
  readonly doc = new Y.Doc({ gc: false });
  readonly text = this.doc.getText(sharedTextName);
  readonly awareness = new Awareness(this.doc);
  /** Each bound editor adds its own origin, so only typing can be undone. */
  readonly undo = new Y.UndoManager(this.text, { trackedOrigins: new Set() });
  readonly #deletions = new FreshDeletions(this.doc);
  readonly #messages = new RoomMessages(this.awareness);
  readonly #views = new Set<EditorView>();
  readonly #openedAt = Date.now();
  #phase: 'joining' | 'seeding' | 'bound' | 'moving' | 'closed' = 'joining';
  #conn: string | null = null;
  /** Whether the join is confirmed and the socket still open. */
  #joined = false;
  #joinTries = 0;
  /** How many were in the room before. */
  #earlierPeerCount = 0;
  /** See `#askEarlierPeers`. */
  #earlierPeers: 'not asked' | 'asked' | 'heard' = 'not asked';
  #stepAt = 0;
  #askedAt = 0;
  /** That of the phase: the watchdog of the join, the tick of seeding, or the next resync. */
  #timer: ReturnType<typeof setTimeout> | undefined;

  readonly hooks: CoeditHooks = {
    active: () => this.#phase === 'bound' && this.#joined && liveState.peek() === 'open',
    known: (text, since) => this.#knows(text, since),
    askOthers: (text, since, onAnswered) => this.#askOthers(text, since, onAnswered),
    remember: (text) => this.#remember(text),
    merge: (base, theirs) => mergeText(this.text, { text: base, isKnown: true }, theirs, this.#deletions.isFresh),
    apply: (changes) => applyFileChanges(this.text, changes),
    stopCapturing: () => this.undo.stopCapturing(),
  };

  readonly writer = (text: string): void => applyTextChanges(this.text, diffLines(this.text.toString(), text));

  constructor(
    public path: string,
    private readonly registry: SessionRegistry,
  ) {
    this.awareness.setLocalState(null);
    keepTaskMarksSingle(this.text);
  }

  /** Asks to join the note's room. Never fails: a refusal goes to the registry. */
  async start(): Promise<void> {
    this.#joinTries++;
    const { path } = this;
    const room = await liveDocJoin(path).catch(() => null);
    if (this.#phase === 'closed' || path !== this.path) {
      leaveRoom(room);
    } else if (room === null) {
      this.registry.onFailure(this);
    } else {
      this.#messages.room = room;
      this.registry.onRoom(this, room);
      if (this.#conn === null) this.#after(joinWatchdogMs, () => this.#onUnconfirmed());
    }
  }

  addView(view: EditorView): void {
    if (this.#views.has(view)) return;
    this.#views.add(view);
    if (this.#isBound) bindEditor(view, this);
  }

  /** The editor is being destroyed. The session closes with its last one. */
  removeView(view: EditorView): void {
    if (!this.#views.delete(view)) return;
    unbindEditor(view, false);
    if (this.#views.size === 0) this.close();
  }

  /**
   * The note has another path, and with it another room. Whoever had it open goes there, too, sooner or later: with the same
   * document every letter stays the one it was, and can still be undone. False when there is nothing to keep yet.
   */
  moveTo(path: string): boolean {
    if (!this.#isBound) return false;
    const { room } = this.#messages;
    this.#messages.leave();
    leaveRoom(room);
    this.path = path;
    this.#phase = 'moving';
    this.#joined = false;
    this.#conn = null;
    this.#joinTries = 0;
    const empty = new Set<string>();
    this.#messages.hold((conn, clients) => {
      if (clients.size === 0) empty.add(conn);
      if ([...clients].some((client) => this.doc.store.clients.has(client))) this.#settle();
      // Somebody is about to seed the room from the file, or has done so.
      else if (clients.size > 0 || empty.size === this.#earlierPeerCount) this.registry.onReplaced(this);
    });
    void this.start();
    return true;
  }

  onSocket(state: unknown): void {
    if (state !== 'open') this.#joined = false;
  }

  onEvent({ type, self, conn, peers = 1, from, data, code }: LiveEvent): void {
    if (this.#phase === 'closed') return;
    if (type === 'joined' && !self) this.#welcome(conn);
    else if (type === 'joined' && conn) this.#onJoined(conn, peers);
    else if (type === 'left' && conn) this.#messages.forget(conn);
    else if (type === 'eph' && from && data) this.#messages.receive(from, data);
    else if (type === 'error' && (code === 'no_access' || code === 'bad_room')) this.registry.onFailure(this);
  }

  /** With `keepText` the next session of the note merges from the text as it is now. */
  close(keepText = false): void {
    if (this.#phase === 'closed') return;
    const wasBound = this.#isBound;
    const { room } = this.#messages;
    const [view] = this.#views;
    if (keepText && wasBound && view) {
      const savedTexts = savedTextsOf(view);
      this.registry.leftByPath.set(this.path, { text: this.text, savedTexts, deletions: this.#deletions });
    }
    clearTimeout(this.#timer);
    this.#messages.close();
    this.#phase = 'closed';
    for (const view of this.#views) unbindEditor(view, wasBound);
    this.#views.clear();
    this.registry.onClosed(this);
    leaveRoom(room);
    for (const part of [this.awareness, this.undo, this.doc]) part.destroy();
  }

  get #isOccupied(): boolean {
    return this.#earlierPeerCount > 0;
  }

  get #isBound(): boolean {
    return this.#phase === 'bound' || this.#phase === 'moving';
  }

  #onUnconfirmed(): void {
    if (this.#joinTries < joinTryLimit) void this.start();
    else this.registry.onFailure(this);
  }

  #onJoined(conn: string, peers: number): void {
    this.#conn = conn;
    this.#joined = true;
    this.#earlierPeerCount = peers - 1;
    this.#messages.barrier.onOwnJoin(peers - 1);
    if (this.#phase === 'moving') {
      if (peers === 1) this.#settle();
      else this.#after(joinWatchdogMs, () => this.registry.onReplaced(this));
      return;
    }
    this.#greet();
    if (this.#phase !== 'joining') {
      this.#messages.sendHashes();
      return;
    }
    this.#phase = 'seeding';
    this.#stepAt = Date.now();
    this.#askedAt = this.#stepAt;
    this.#after(seedTickMs, () => this.#seedTick());
  }

  /** The room has this document, or none. */
  #settle(): void {
    this.#phase = 'bound';
    this.#messages.release();
    this.#greet();
    this.#messages.sendHashes();
    for (const view of this.#views) reviewFile(view);
    this.#keepInStep();
  }

  #welcome(conn: string | undefined): void {
    if (conn) this.#messages.barrier.onJoined(conn);
    this.#greet();
  }

  #greet(): void {
    this.#messages.sendStep1();
    this.#messages.sendAwareness();
  }

  #seedTick(): void {
    const decision = seedingDecision({
      elapsed: Date.now() - this.#stepAt,
      remote: this.#messages.remoteSeen,
      partial: this.#messages.hasGaps,
      earlierPeer: this.#isOccupied || hasEarlierPeer(this.path, this.#conn, this.#openedAt),
    });
    const [view] = this.#views;
    if (decision === 'wait' || !view) this.#keepWaiting();
    else if (decision === 'local' ? this.#isTooEarlyToSeed() : this.#askEarlierPeers(view)) this.#keepWaiting();
    else this.#agreeOnText(view, decision);
  }

  /**
   * Who was there first and answers has a text on its way, or is about to seed. Two different seeds double the note.
   * Of an empty note nothing comes but its hash.
   */
  #isTooEarlyToSeed(): boolean {
    return this.#messages.barrier.hasEarlierPeer && !this.#knows('') && Date.now() - this.#stepAt < longestSeedWaitMs;
  }

  /**
   * What only this editor seems to have, another may have taken from the file already: it would stand twice. True until
   * they have answered.
   */
  #askEarlierPeers(view: EditorView): boolean {
    if (this.#earlierPeers === 'heard' || !this.#isOccupied || this.#messages.barrier.isAlone) return false;
    const editorText = view.state.doc.toString();
    if (editorText === this.text.toString() || this.#knows(editorText)) return false;
    if (this.#earlierPeers === 'not asked')
      this.#messages.waitForPeers('earlier', () => (this.#earlierPeers = 'heard'));
    this.#earlierPeers = 'asked';
    return true;
  }

  #keepWaiting(): void {
    if ((this.#messages.remoteSeen || this.#isOccupied) && Date.now() - this.#askedAt > askAgainMs) {
      this.#askedAt = Date.now();
      this.#messages.sendStep1();
    }
    this.#after(seedTickMs, () => this.#seedTick());
  }

  #agreeOnText(view: EditorView, source: 'remote' | 'local'): void {
    const { path, registry } = this;
    const savedTexts = savedTextsOf(view);
    const note = { path, editorText: view.state.doc.toString(), savedTexts, left: registry.leftByPath.get(path) };
    registry.leftByPath.delete(path);
    const isShared =
      source === 'remote' ? adoptRoomText(this.doc, this.#messages.recentHashes, note) : seedFromNote(this.doc, note);
    // Else somebody would merge its file once more.
    if (isShared) this.#remember(savedTexts[0]);
    this.#bindAll();
  }

  #bindAll(): void {
    this.#phase = 'bound';
    this.awareness.setLocalState(ownAwarenessState(this.path));
    for (const view of this.#views) bindEditor(view, this);
    this.#messages.recentHashes.add(sha256Hex(this.text.toString()));
    for (const view of this.#views) reviewFile(view);
    this.#keepInStep();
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
    const { hasGaps, recentHashes } = this.#messages;
    return !hasGaps && recentHashes.has(sha256Hex(text), since === undefined ? since : sha256Hex(since));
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
  #remember(text: string): void {
    if (text === this.text.toString()) this.#deletions.onSaved();
    try {
      const hash = sha256Hex(text);
      if (this.#messages.recentHashes.add(hash)) this.#messages.sendHashes([hash]);
    } catch (error) {
      console.warn(`orvu: could not tell of a saved text: ${errorText(error)}`);
    }
  }

  #after(ms: number, work: () => void): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(work, ms);
  }
}

function savedTextsOf(view: EditorView): readonly [string, ...string[]] {
  const [savedText = view.state.doc.toString(), ...earlier] = savedVersionsOf(view);
  return [savedText, ...earlier];
}

function leaveRoom(room: string | null): void {
  try {
    if (room !== null) liveDocLeave(room);
  } catch (error) {
    console.warn(`orvu: could not leave a live room: ${errorText(error)}`);
  }
}
