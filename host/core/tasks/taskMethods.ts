/*
 * Connects the task calls to the vault and the index. A status change is worked out from the
 * indexed note first and written afterwards, while the listener added on creation logs changes to
 * tasks with an id, whichever call writes them.
 */
import type { TaskCalls } from '../../../src/bridge/records/tasks';
import { isRealDay } from '../../../src/shared/dates/days';
import { failure, notFound } from '../failures';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { taskVocabulary } from '../index/taskVocabulary';
import { vaultSchema } from '../properties/propertySchema';
import { setProperties } from '../properties/setProperties';
import { activityOf, appendActivity, keepMeantDays, readActivity, recordActivity } from './activity';
import { changeStatus } from './changeStatus';

/** Finishing and repeating tasks, and their history. */
export function taskMethods({ vault, index }: HostContext): MethodTable {
  const schema = vaultSchema(vault);
  recordActivity(vault, index);

  return {
    setTaskStatus(path, status, today) {
      const meta = index.meta(path);
      if (!meta) throw notFound(path);
      if (!isRealDay(today)) throw failure(`${today} is no day`);
      // The log is passed as a function, because it is read only when a repeating task moves on.
      const { properties, result } = changeStatus(meta.frontmatter, status, today, taskVocabulary(schema()), () =>
        activityOf(vault, meta),
      );
      setProperties(vault, path, properties);
      // Needs the dates from before the write, hence `meta` as read above. Coming after the write,
      // it records nothing when that fails.
      if (result.rolled) keepMeantDays(vault, meta, properties);
      return result;
    },
    activityRead: (id) => readActivity(vault, id),
    activityComment: (id, text) => appendActivity(vault, id, [{ at: new Date().toISOString(), kind: 'comment', text }]),
  } satisfies Answers<TaskCalls>;
}
