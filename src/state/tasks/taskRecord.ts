import { dateOfValue, isTrueValue, scalarText, scalarTexts } from '../../bridge/frontmatterValues';
import type { TaskVocabulary } from '../../bridge/records/schema';
import type { NoteMeta } from '../../bridge/records/vault';
import { type IsoDate, isRealDay } from '../../shared/dates/days';
import { dirName, fileStem } from '../../shared/pathParts';

/** A task as its note's properties have it. Its dates are as they were written, and may be no days: see `taskDay`. */
export interface TaskRecord {
  readonly path: string;
  readonly title: string;
  readonly id: string | null;
  readonly folder: string;
  readonly status: string | null;
  /** Finished or cancelled. */
  readonly done: boolean;
  readonly priority: string | null;
  /** Its place among the vault's priorities, lowest first; -1 for none or an unknown one. */
  readonly priorityRank: number;
  readonly due: IsoDate | null;
  readonly scheduled: IsoDate | null;
  readonly recurrence: string | null;
  readonly archived: boolean;
  readonly flagged: boolean;
  readonly completedDate: IsoDate | null;
  readonly contexts: readonly string[];
  /** Usually links to the parent task. */
  readonly projects: readonly string[];
  readonly group: string | null;
  readonly mtimeMs: number;
  readonly ctimeMs: number;
}

/** Reads the task in a note's properties. Never fails: a property of the wrong type counts as missing. */
export function taskRecordFromMeta(meta: NoteMeta, vocabulary: TaskVocabulary): TaskRecord {
  const { path, frontmatter } = meta;
  const status = scalarText(frontmatter.status);
  const priority = scalarText(frontmatter.priority);
  return {
    path,
    title: meta.title ?? fileStem(path),
    id: scalarText(frontmatter.id),
    folder: dirName(path),
    status,
    done: status !== null && vocabulary.completed.includes(status),
    priority,
    priorityRank: priority === null ? -1 : vocabulary.priority.indexOf(priority),
    due: dateOfValue(frontmatter.due),
    scheduled: dateOfValue(frontmatter.scheduled),
    recurrence: scalarText(frontmatter.recurrence),
    archived: isTrueValue(frontmatter.archived),
    flagged: isTrueValue(frontmatter.flagged),
    completedDate: dateOfValue(frontmatter.completedDate),
    contexts: scalarTexts(frontmatter.contexts),
    projects: scalarTexts(frontmatter.projects),
    group: scalarText(frontmatter.group),
    mtimeMs: meta.mtime_ms,
    ctimeMs: meta.ctime_ms,
  };
}

/** The day that a task is placed by: `due`, else `scheduled`. Null without one, and when that is no real day. */
export function taskDay({ due, scheduled }: TaskRecord): IsoDate | null {
  const day = due ?? scheduled;
  return isRealDay(day) ? day : null;
}
