/*
 * Lists the open tasks that meeting notes link to from their action items, with a way to the task
 * and to the meeting. The page asks for the texts of candidate notes, their findings arrive in a
 * signal, and the computed list resolves the links found there to tasks. It therefore fills up
 * while texts are read and shrinks when a task is done.
 */
import { computed } from '@preact/signals';
import { noteNameOf } from '../../bridge/noteNames';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { ListEnd, useGrowingCount } from '../../shared/growingList';
import { Icon } from '../../shared/icons/Icon';
import { stripFragment } from '../../shared/text/linkText';
import { nameKey } from '../../shared/text/searchKey';
import { openNote } from '../../state/navigate';
import { tasksByPath } from '../../state/tasks/taskMap';
import { meetingNotes, meetings } from '../meetingIndex/meetings';
import { areMeetingsRead, meetingFindings, useMeetingTexts } from '../meetingIndex/meetingTexts';
import { MeetingsPageFrame } from './listPages';

/** As many as fill a phone. */
const itemsInSight = 20;

/** The task that a link means: by its path, or by its name. */
const linkedTask = computed(() => {
  // Paths are tried before names, first as written and then with ".md" added. When two tasks share
  // a name key, the later one in the map wins.
  const tasks = tasksByPath.value;
  const byName = new Map(Array.from(tasks.values(), (task) => [nameKey(noteNameOf(task.path)), task]));
  return (target: string) => tasks.get(target) ?? tasks.get(`${target}.md`) ?? byName.get(nameKey(target));
});

/** The notes that may have some. The index knows all links of a note, so most texts need no reading. */
const notesWithTasks = computed(() =>
  meetingNotes.value.filter(({ links }) => links.some(({ target }) => linkedTask.value(stripFragment(target)))),
);

const openItems = computed(() =>
  meetings.value.flatMap((meeting) => {
    // A meeting without findings yet adds nothing, and joins once its text is read.
    const links = meetingFindings.value.get(meeting.path)?.actionLinks ?? [];
    return links.flatMap((target, index) => {
      const task = linkedTask.value(target);
      // The index keeps keys apart when one meeting links a task twice, and the path does so
      // between meetings.
      return task && !task.done ? { key: `${index} ${meeting.path}`, task, meeting } : [];
    });
  }),
);

/** The open tasks that were made of the action items of meetings. */
export function ActionItemsPage() {
  useMeetingTexts(notesWithTasks);
  // The end marker below has the count as its key, so it is mounted anew after the list has grown.
  const { count, grow } = useGrowingCount(itemsInSight);
  const items = openItems.value;
  return (
    <MeetingsPageFrame title="Action items">
      {items.length === 0 && areMeetingsRead.value && (
        <NoticeBlock
          class="orvu-voice-empty"
          icon="square-check"
          title="No open action items."
          body="Use → Create task on a meeting's action items."
        />
      )}
      {items.slice(0, count).map(({ key, task, meeting }) => (
        <div key={key} class="orvu-task-nav-line">
          <button type="button" class="orvu-task-nav-row" onClick={() => openNote(task.path)}>
            <Icon name="square-check" />
            <bdi class="orvu-row-label">{task.title}</bdi>
          </button>
          <button type="button" class="orvu-link-btn" onClick={() => openNote(meeting.path)}>
            {meeting.title}
          </button>
        </div>
      ))}
      {items.length > count && <ListEnd key={count} onNear={grow} />}
    </MeetingsPageFrame>
  );
}
