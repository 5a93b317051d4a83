/** One session for each shared note that is open while the live connection is, and none otherwise. */

import { EditorState, type Extension } from '@codemirror/state';
import { EditorView, ViewPlugin } from '@codemirror/view';
import { errorText } from '../../bridge/hostErrors';
import { type LiveEvent, subscribeLiveEvents } from '../../bridge/liveEvents';
import { autosaveSession } from '../../editor/autosave/autosave';
import { setAbsentRoom } from '../../editor/autosave/coeditHooks';
import { sessionOf } from '../../editor/autosave/openSessions';
import type { OpenedText } from '../../editor/autosave/openText';
import { historyCompartment } from '../../editor/setup/compartments';
import { movedPath } from '../../shared/pathParts';
import type { mergeText } from '../../shared/text/mergeText';
import { onPathMoved } from '../../state/files/pathMoves';
import { liveRooms, liveState, roomFor } from '../presence/liveRooms';
import type { CoeditSession, SessionRegistry } from './CoeditSession';
import { coeditCompartment } from './coeditCompartment';
import type * as NoteRoom from './noteRoom';

const backOffMs = 15_000;
/** Saving waits this long for a room. */
const longestRoomWaitMs = 15_000;
const hiddenLimit = 10;
/** How often an editor without a screen looks whether it is still needed. */
const lookMs = 1000;

const sessionsByPath = new Map<string, CoeditSession>();
const coeditViewPaths = new Map<EditorView, string>();
const backOffUntil = new Map<string, number>();
/** Since when an open note has had no session, counted anew when the connection comes or goes. */
const unboundSince = new Map<string, number>();
/** Editors in which others may have written. */
const sharedViews = new WeakSet<EditorView>();
/** Those without a screen, oldest first, with their timers. */
const hiddenEditors = new Map<EditorView, ReturnType<typeof setInterval>>();
/** The notes whose rooms the page is joining. */
const joins = new Map<string, NoteRoom.RoomJoin>();
let reconcileTimer: ReturnType<typeof setTimeout> | undefined;
/** Loaded, and Yjs with it, for the first shared note. */
let Session: typeof CoeditSession | undefined;
let noteRoom: typeof NoteRoom | undefined;
let merge: typeof mergeText | undefined;

const registry: SessionRegistry = {
  join: enterRoom,
  onFailure: backOffSession,
  onClosed(session) {
    sessionsByPath.delete(session.path);
    unboundSince.set(session.path, Date.now());
  },
};

/**
 * A join serves whoever has the note open once it is confirmed. Until then the page neither leaves the room nor joins it again:
 * late news of one stay would else tell the next who was there first, and bring a text that is gone.
 */
function enterRoom(path: string): void {
  if (!noteRoom || joins.has(path)) return;
  const { joinRoom, leaveRoom } = noteRoom;
  const onEnd = (joined: NoteRoom.JoinedRoom | null) => {
    joins.delete(path);
    const session = sessionsByPath.get(path);
    if (!session?.isEntered) leaveRoom(joined?.id ?? null);
    else if (joined) session.onRoom(joined);
    else backOffSession(session);
  };
  joins.set(path, joinRoom(path, onEnd));
}

/** An editor shows this note from now on. */
function registerCoeditView(view: EditorView, path: string): void {
  if (![...coeditViewPaths.values()].includes(path)) unboundSince.set(path, Date.now());
  coeditViewPaths.set(view, path);
  const isExpected = () => isRoomExpected(coeditViewPaths.get(view) ?? path);
  setAbsentRoom(view, {
    isExpected,
    takeOver: (opened) => takeOver(view, opened),
    merge: (...texts) => (isExpected() || sharedViews.has(view) ? (merge?.(...texts) ?? null) : null),
  });
  scheduleReconcile();
}

function isRoomExpected(path: string): boolean {
  if (Date.now() - (unboundSince.get(path) ?? 0) > longestRoomWaitMs) return false;
  const isConnected = ['open', 'connecting'].includes(liveState.peek());
  return isConnected && roomFor(path, liveRooms.peek()) !== null && (backOffUntil.get(path) ?? 0) <= Date.now();
}

/** An editor is being destroyed. */
function unregisterCoeditView(view: EditorView): void {
  const path = coeditViewPaths.get(view);
  if (path === undefined) return;
  coeditViewPaths.delete(view);
  clearInterval(hiddenEditors.get(view));
  hiddenEditors.delete(view);
  sessionsByPath.get(path)?.removeView(view);
  if ([...coeditViewPaths.values()].includes(path)) return;
  unboundSince.delete(path);
}

/**
 * A note closes that others write, too. Until its text is on the disk, and the others have it, an editor without a screen goes
 * on with it in the ordinary way. True when another editor has the text.
 */
function takeOver(closing: EditorView, opened: OpenedText): boolean {
  const path = coeditViewPaths.get(closing) ?? '';
  const session = sessionsByPath.get(path);
  const isHidden = hiddenEditors.has(closing);
  if ((session?.isShared || isHidden) && othersOf(closing).length > 0) return true;
  if (isHidden || !hasToWait(closing) || !(session?.isShared || isRoomExpected(path))) return false;
  const extensions = [
    EditorState.lineSeparator.of('\n'),
    historyCompartment.of([]),
    autosaveSession({ path, opened, isHidden: true }),
    membershipOf(path),
  ];
  const view = new EditorView({ state: EditorState.create({ doc: opened.text, extensions }) });
  session?.addView(view);
  const timer = setInterval(() => hasToWait(view) || view.destroy(), lookMs);
  hiddenEditors.set(view, timer);
  sessionOf(view)?.save();
  const [oldest] = hiddenEditors.keys();
  if (hiddenEditors.size > hiddenLimit) oldest?.destroy();
  return true;
}

function othersOf(view: EditorView): EditorView[] {
  const path = coeditViewPaths.get(view);
  return [...coeditViewPaths.keys()].filter((other) => other !== view && coeditViewPaths.get(other) === path);
}

/** Whether the text is not on the disk yet, or may be changed once the connection is back. */
function hasToWait(view: EditorView): boolean {
  const saving = sessionOf(view);
  const path = coeditViewPaths.get(view) ?? '';
  const isCutOff = sessionsByPath.get(path)?.isShared === true && saving?.hooks?.active() !== true;
  const isRoomGone = roomFor(path, liveRooms.peek()) === null;
  return saving?.isKept === false || (saving?.isHalted === false && isCutOff && !isRoomGone);
}

/** Lets others write in an editor whenever its note lies in a live room. */
export function membershipOf(path: string): Extension {
  const membership = ViewPlugin.define((view) => {
    registerCoeditView(view, path);
    return { destroy: () => unregisterCoeditView(view) };
  });
  return [coeditCompartment.of([]), membership];
}

/** Editors follow their file when it is moved, and so change rooms. */
function followMove(from: string, to: string): void {
  for (const [view, path] of [...coeditViewPaths]) {
    const place = movedPath(path, from, to);
    if (place === path) continue;
    coeditViewPaths.set(view, place);
    const session = sessionsByPath.get(path);
    if (session) moveSession(session, place);
    unboundSince.delete(path);
    unboundSince.set(place, Date.now());
  }
  scheduleReconcile();
}

/** What was deleted in a note is no business of those who share another folder. */
function moveSession(session: CoeditSession, place: string): void {
  const rooms = liveRooms.peek();
  const isSharedAlike = roomFor(session.path, rooms)?.room === roomFor(place, rooms)?.room;
  sessionsByPath.delete(session.path);
  if (!isSharedAlike || sessionsByPath.has(place) || !session.leave(place)) session.close();
  else sessionsByPath.set(place, session);
}

/** Called once by the start-up list. */
export function startSessions(): void {
  onPathMoved(followMove);
  subscribeLiveEvents(routeLiveEvent);
  liveState.subscribe((state) => {
    for (const path of unboundSince.keys()) unboundSince.set(path, Date.now());
    for (const join of joins.values()) join.onConnection(state);
    backOffUntil.clear();
    scheduleReconcile();
  });
  liveRooms.subscribe(scheduleReconcile);
}

function routeLiveEvent(event: LiveEvent): void {
  if (event.type === 'status') {
    for (const session of sessionsByPath.values()) session.onSocket(event.state);
    scheduleReconcile();
  } else {
    for (const session of sessionsByPath.values()) session.onEvent(event);
    for (const join of joins.values()) join.onEvent(event);
  }
}

function scheduleReconcile(): void {
  if (reconcileTimer === undefined) reconcileTimer = setTimeout(reconcileSessions, 0);
}

function reconcileSessions(): void {
  reconcileTimer = undefined;
  const isOpen = liveState.peek() === 'open';
  const hasRoom = (path: string) => roomFor(path, liveRooms.peek()) !== null;
  for (const [path, session] of [...sessionsByPath]) {
    if (!isOpen || !hasRoom(path)) session.leave() || session.close();
  }
  for (const [view, path] of coeditViewPaths) {
    if (!hasRoom(path)) continue;
    if (!Session) {
      // Without a connection, too: others may have changed the file. A reconcile follows.
      void loadSession();
      break;
    }
    const session = sessionsByPath.get(path) ?? (isOpen ? startSession(path) : null);
    if (!session) continue;
    session.addView(view);
    if (isOpen) session.enter();
    sharedViews.add(view);
  }
  for (const view of [...hiddenEditors.keys()]) if (othersOf(view).length > 0) view.destroy();
}

/** Null while the note must wait for its back-off, which a reconcile follows, or for the code. */
function startSession(path: string): CoeditSession | null {
  if (!Session || (backOffUntil.get(path) ?? 0) > Date.now()) return null;
  backOffUntil.delete(path);
  const session = new Session(path, registry);
  sessionsByPath.set(path, session);
  return session;
}

async function loadSession(): Promise<void> {
  try {
    merge = (await import('../../shared/text/mergeText')).mergeText;
    noteRoom = await import('./noteRoom');
    Session = (await import('./CoeditSession')).CoeditSession;
    scheduleReconcile();
  } catch (error) {
    console.warn(`orvu: could not load co-editing: ${errorText(error)}`);
    setTimeout(scheduleReconcile, backOffMs);
  }
}

function backOffSession(session: CoeditSession): void {
  backOffUntil.set(session.path, Date.now() + backOffMs);
  session.close();
  setTimeout(scheduleReconcile, backOffMs);
}
