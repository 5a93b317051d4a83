/** What page and host tell each other about changes of tasks. Types only: both sides import them. */

import type { Day } from './calendar';

/** What a task's note holds after its status was set. */
export interface StatusChangeResult {
  readonly status: string;
  readonly done: boolean;
  /** A repeating task moved on to its next date instead of being finished. */
  readonly rolled?: { readonly recurrence: string; readonly due: Day | null; readonly scheduled: Day | null };
}

export type ActivityValue = string | boolean | readonly string[] | null;

/** One line of a task's history. */
export interface TaskActivityEntry {
  /** ISO date-time. */
  readonly at: string;
  readonly kind: 'created' | 'comment' | 'changed';
  readonly key?: string;
  readonly from?: ActivityValue;
  readonly to?: ActivityValue;
  readonly text?: string;
}

export interface TaskCalls {
  setTaskStatus(path: string, status: string, today: Day): StatusChangeResult;
  activityRead(id: string): readonly TaskActivityEntry[];
  activityComment(id: string, text: string): void;
}
