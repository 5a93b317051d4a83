import { expectNote, takeNoteArrival } from '../../state/noteArrival';
import { openMeetingNote } from './voiceViews';

const seekLinkPrefix = 'orvu://voice/seek';

/** A player that is on the screen. */
export interface SeekPlayer {
  seek(seconds: number, play: boolean): void;
}

const seekPlayers = new Map<string, SeekPlayer>();
let defaultSeekPath: string | null = null;

/** A link to a place in a recording. Without a path it means the meeting that it stands in. */
export function seekLink(seconds: number, path: string | null = null): string {
  const link = `${seekLinkPrefix}?t=${Math.max(0, Math.round(seconds))}`;
  return path ? `${link}&path=${encodeURIComponent(path)}` : link;
}

export function parseSeekLink(text: string): { readonly t: number; readonly path: string | null } | null {
  if (!text.startsWith(`${seekLinkPrefix}?`)) return null;
  const query = new URLSearchParams(text.slice(seekLinkPrefix.length));
  const t = Number(query.get('t') ?? Number.NaN);
  return Number.isFinite(t) && t >= 0 ? { t, path: query.get('path') || null } : null;
}

/** Where the meeting is opened for a place in its recording, the player stands there, without playing. Answers what unregisters it. */
export function registerSeekPlayer(path: string, player: SeekPlayer): () => void {
  seekPlayers.set(path, player);
  defaultSeekPath = path;
  const { seconds } = takeNoteArrival(path) ?? {};
  if (seconds !== undefined) player.seek(seconds, false);
  return () => {
    if (seekPlayers.get(path) === player) seekPlayers.delete(path);
  };
}

/** The meeting for links that name none and stand in no note. */
export function setActiveSeekPath(path: string | null): void {
  defaultSeekPath = path;
}

/** Plays a meeting from there when it is open; else opens it at that place. */
export function seekVoice(path: string, seconds: number): void {
  const player = seekPlayers.get(path);
  if (player) {
    player.seek(seconds, true);
    return;
  }
  expectNote({ path, seconds });
  openMeetingNote(path);
}

/** Opens a meeting at a moment. False for what is no seek link, and for one that leads to no meeting. */
export function openVoiceLink(text: string, fallbackPath: string | null = null): boolean {
  const link = parseSeekLink(text);
  const path = link?.path || fallbackPath || defaultSeekPath;
  if (!link || !path) return false;
  seekVoice(path, link.t);
  return true;
}
