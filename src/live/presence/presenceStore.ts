import { signal } from '@preact/signals';
import type { PresenceRecord } from './presenceFrames';

export interface StoredPresence extends PresenceRecord {
  readonly room: string;
  readonly conn: string;
  /** When it arrived, by this device's clock. */
  readonly seen: number;
}

/** Who is present, by room, then by connection. Each function below gives the same map when nothing changes. */
export type PresenceMap = ReadonlyMap<string, ReadonlyMap<string, StoredPresence>>;

const presenceLifeMs = 45_000;

/** The last record of everybody else. */
export const presenceByRoom = signal<PresenceMap>(new Map());

export function withPresenceRecord(
  map: PresenceMap,
  room: string,
  conn: string,
  record: PresenceRecord,
  now: number,
): PresenceMap {
  return new Map(map).set(room, new Map(map.get(room)).set(conn, { ...record, room, conn, seen: now }));
}

export function withoutPresenceRecord(map: PresenceMap, room: string, conn: string): PresenceMap {
  return without(map, (stored) => stored.room === room && stored.conn === conn);
}

export function withoutRoom(map: PresenceMap, room: string): PresenceMap {
  return without(map, (stored) => stored.room === room);
}

/** Drops those who have been silent for 45 s. */
export function prunePresence(map: PresenceMap, now: number): PresenceMap {
  return without(map, ({ seen }) => now - seen >= presenceLifeMs);
}

/** A room that is left empty goes, too. */
function without(map: PresenceMap, isGone: (stored: StoredPresence) => boolean): PresenceMap {
  if (![...map.values()].some((records) => [...records.values()].some(isGone))) return map;
  const rooms = [...map].map(([room, records]) => {
    return [room, new Map([...records].filter(([, stored]) => !isGone(stored)))] as const;
  });
  return new Map(rooms.filter(([, records]) => records.size > 0));
}
