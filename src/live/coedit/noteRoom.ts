import { errorText } from '../../bridge/hostErrors';
import { type LiveEvent, liveDocJoin, liveDocLeave } from '../../bridge/liveEvents';

const confirmationMs = 5000;

/** The room of a note that the page has joined. */
export interface JoinedRoom {
  readonly id: string;
  /** What was told there up to now, beginning with the confirmation of the join, or its refusal. */
  readonly events: readonly LiveEvent[];
}

/** A join that isn't over yet. */
export interface RoomJoin {
  /** Takes all news of rooms. */
  onEvent(event: LiveEvent): void;
  /** The live connection has another state, however the page was told. With each new one, the page asks anew. */
  onConnection(state: string): void;
}

/**
 * Joins the room of a note. `onEnd` gets null when the join is refused, or stays unconfirmed twice. A host may confirm it before
 * it answers, or later.
 */
export function joinRoom(path: string, onEnd: (joined: JoinedRoom | null) => void): RoomJoin {
  let told: LiveEvent[] = [];
  let id: string | null = null;
  /** How often the page has asked. Only the last answer counts. */
  let asked = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const review = () => {
    const events = told.filter(({ room }) => room === id);
    const start = events.findIndex(({ self, type }) => self || type === 'error');
    if (id === null || start < 0) return;
    clearTimeout(timer);
    onEnd({ id, events: events.slice(start) });
  };
  const ask = async (onUnconfirmed: () => void) => {
    const own = ++asked;
    const answer = await liveDocJoin(path).catch(() => null);
    if (own !== asked) return;
    id = answer;
    if (id === null) {
      onEnd(null);
      return;
    }
    timer = setTimeout(onUnconfirmed, confirmationMs);
    review();
  };
  const giveUp = () => {
    leaveRoom(id);
    onEnd(null);
  };
  const begin = () => void ask(() => void ask(giveUp));
  begin();
  return {
    onEvent(event) {
      told.push(event);
      review();
    },
    onConnection(state) {
      clearTimeout(timer);
      [told, id] = [[], null];
      asked++;
      if (state === 'open') begin();
    },
  };
}

/** Never fails. Null is no room. */
export function leaveRoom(id: string | null): void {
  try {
    if (id !== null) liveDocLeave(id);
  } catch (error) {
    console.warn(`orvu: could not leave a live room: ${errorText(error)}`);
  }
}
