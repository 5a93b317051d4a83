import {
  firstOfEach,
  isFiniteNumber,
  isOneOf,
  isPlainObject,
  isText,
  readItems,
  whole,
} from '../../shared/recordRules';

/** The lengths of a focus timer, in minutes, and after how many focus periods the long break comes. */
export interface TimerLengths {
  readonly focusMin: number;
  readonly shortMin: number;
  readonly longMin: number;
  readonly longEvery: number;
}

export interface PomodoroPreset extends TimerLengths {
  readonly id: string;
  readonly name: string;
}

/** What each length may be; the preferences of the same names keep to it. */
export const timerBounds: Readonly<Record<keyof TimerLengths, readonly [low: number, high: number]>> = {
  focusMin: [5, 90],
  shortMin: [1, 30],
  longMin: [5, 60],
  longEvery: [2, 8],
};

const builtInPresets: readonly PomodoroPreset[] = [
  { id: 'classic', name: 'Classic', focusMin: 25, shortMin: 5, longMin: 15, longEvery: 4 },
  { id: 'deep', name: 'Deep work', focusMin: 50, shortMin: 10, longMin: 30, longEvery: 3 },
  { id: 'sprint', name: 'Sprint', focusMin: 15, shortMin: 3, longMin: 10, longEvery: 4 },
];

const maxUserPresets = 12;

export function isBuiltInPreset(id: string): boolean {
  return builtInPresets.some((preset) => preset.id === id);
}

/** Reads a preset. Null unless every length is a number: one with a guessed length would not be the user's. */
export function normalisePomodoroPreset(value: unknown): PomodoroPreset | null {
  if (!isPlainObject(value)) return null;
  const { id, name } = value;
  if (!isText(id) || id === '' || !isText(name) || name.trim() === '') return null;
  const focusMin = timerLength(value, 'focusMin');
  const shortMin = timerLength(value, 'shortMin');
  const longMin = timerLength(value, 'longMin');
  const longEvery = timerLength(value, 'longEvery');
  if (focusMin === null || shortMin === null || longMin === null || longEvery === null) return null;
  return { id, name: name.trim(), focusMin, shortMin, longMin, longEvery };
}

function timerLength(value: Record<string, unknown>, key: keyof TimerLengths): number | null {
  const stored = value[key];
  return isFiniteNumber(stored) ? whole(...timerBounds[key])(stored, stored) : null;
}

/** The built-in presets, then the stored ones. */
function pomodoroPresetsWithBuiltIns(value: unknown): PomodoroPreset[] {
  return firstOfEach([...builtInPresets, ...readItems(value, normalisePomodoroPreset)], ({ id }) => id);
}

export function userPomodoroPresets(value: unknown): PomodoroPreset[] {
  return pomodoroPresetsWithBuiltIns(value).slice(builtInPresets.length).slice(0, maxUserPresets);
}

const timerPhases = ['focus', 'short', 'long'] as const;
type TimerPhase = (typeof timerPhases)[number];

const timerStatuses = ['idle', 'running', 'paused'] as const;

/** The one focus timer. Times are milliseconds. */
export interface PomodoroTimer {
  readonly phase: TimerPhase;
  readonly status: (typeof timerStatuses)[number];
  /** Since the epoch; only while running. */
  readonly endsAt: number | null;
  readonly remainingMs: number;
  readonly durationMs: number;
  /** Focus periods completed. */
  readonly cycle: number;
  /** The task that is worked on. */
  readonly taskPath: string | null;
  readonly startedAt: number | null;
}

/** Reads a stored timer. Null when it could not go on from where it was. */
export function normalisePomodoroTimer(value: unknown): PomodoroTimer | null {
  if (!isPlainObject(value)) return null;
  const { phase, status, remainingMs, durationMs, cycle, taskPath } = value;
  if (!isOneOf(timerPhases, phase) || !isOneOf(timerStatuses, status)) return null;
  if (!isAmount(remainingMs) || !isAmount(durationMs) || !isAmount(cycle)) return null;
  const endsAt = status === 'running' && isAmount(value.endsAt) ? value.endsAt : null;
  if (status === 'running' && endsAt === null) return null;
  return {
    phase,
    status,
    endsAt,
    remainingMs,
    durationMs,
    cycle: Math.round(cycle),
    taskPath: isText(taskPath) ? taskPath : null,
    startedAt: isAmount(value.startedAt) ? value.startedAt : null,
  };
}

function isAmount(value: unknown): value is number {
  return isFiniteNumber(value) && value >= 0;
}

export function phaseDurationMs(
  phase: TimerPhase,
  lengths: Pick<TimerLengths, 'focusMin' | 'shortMin' | 'longMin'>,
): number {
  const minutes = { focus: lengths.focusMin, short: lengths.shortMin, long: lengths.longMin }[phase];
  return Math.round(minutes * 60_000);
}

/** A timer that waits for its first focus period. */
export function idleTimerState({ focusMin }: Pick<TimerLengths, 'focusMin'>): PomodoroTimer {
  const durationMs = Math.round(focusMin * 60_000);
  return {
    phase: 'focus',
    status: 'idle',
    endsAt: null,
    remainingMs: durationMs,
    durationMs,
    cycle: 0,
    taskPath: null,
    startedAt: null,
  };
}
