import { errorText } from '../../bridge/hostErrors';
import { type LiveEvent, liveDocJoin, liveDocLeave } from '../../bridge/liveEvents';

const confirmationMs = 5000;

/** The room of a note that the page has joined. */
export interface JoinedRoom {
  readonly id: string;
  /** What was told there up to now, beginning with the confirmation of the join, or its refusal. */
  readonly events: readonly LiveEvent[];
}

/**
 * Joins the room of a note, and answers who is to be told of all live events until `onEnd` runs. That gets null when the join is
 * refused, or stays unconfirmed twice. A host may confirm it before it answers, or later.
 */
export function joinRoom(path: string, onEnd: (joined: JoinedRoom | null) => void): (event: LiveEvent) => void {
  const told: LiveEvent[] = [];
  let id: string | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const review = () => {
    const events = told.filter(({ room }) => room === id);
    const start = events.findIndex(({ self, type }) => self || type === 'error');
    if (id === null || start < 0) return;
    clearTimeout(timer);
    onEnd({ id, events: events.slice(start) });
  };
  const ask = async (onUnconfirmed: () => void) => {
    id = null;
    id = await liveDocJoin(path).catch(() => null);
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
  void ask(() => void ask(giveUp));
  return (event) => {
    told.push(event);
    review();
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
