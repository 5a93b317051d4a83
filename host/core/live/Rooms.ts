import type { LivePush } from '../../../src/bridge/records/sharing';
import type { Caller } from '../hostContext';

/** Which page is in which room, and the news that they get of each other. */
export class Rooms {
  readonly #pagesByRoom = new Map<string, Set<Caller>>();
  /** A page has the same id in all rooms. */
  readonly #connectionIds = new WeakMap<Caller, string>();
  #connections = 0;

  /** The rooms that a page is in. */
  of(page: Caller): string[] {
    return [...this.#pagesByRoom].filter(([, pages]) => pages.has(page)).map(([room]) => room);
  }

  /** The page is told of every join, the others only of its first. */
  join(page: Caller, room: string): void {
    const conn = this.#idOf(page);
    const pages = this.#pagesByRoom.get(room) ?? new Set();
    if (!pages.has(page)) this.#tellOthers(page, room, { type: 'joined', room, conn });
    this.#pagesByRoom.set(room, pages.add(page));
    page.push('liveEvent', { type: 'joined', room, conn, self: true, peers: pages.size });
  }

  leave(page: Caller, room: string): void {
    const pages = this.#pagesByRoom.get(room);
    if (!pages?.delete(page)) return;
    if (pages.size === 0) this.#pagesByRoom.delete(room);
    this.#tellOthers(page, room, { type: 'left', room, conn: this.#idOf(page) });
  }

  /** Does nothing for a page that is not in the room. */
  send(page: Caller, room: string, data: string): void {
    if (!this.#pagesByRoom.get(room)?.has(page)) return;
    this.#tellOthers(page, room, { type: 'eph', room, from: this.#idOf(page), data });
  }

  #tellOthers(page: Caller, room: string, event: LivePush): void {
    for (const other of this.#pagesByRoom.get(room) ?? []) if (other !== page) other.push('liveEvent', event);
  }

  #idOf(page: Caller): string {
    const known = this.#connectionIds.get(page);
    if (known) return known;
    const id = `c${++this.#connections}`;
    this.#connectionIds.set(page, id);
    page.onAway(() => {
      for (const room of this.of(page)) this.leave(page, room);
    });
    return id;
  }
}
