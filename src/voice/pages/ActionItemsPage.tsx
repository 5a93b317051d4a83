import { computed } from '@preact/signals';
import { noteNameOf } from '../../bridge/noteNames';
import { NoticeBlock } from '../../shared/blocks/NoticeBlock';
import { Icon } from '../../shared/icons/Icon';
import { searchKey } from '../../shared/text/searchKey';
import { openNote } from '../../state/navigate';
import { tasksByPath } from '../../state/tasks/taskMap';
import { meetings } from '../meetingIndex/meetings';
import { areMeetingsRead, meetingFindings, useMeetingTexts } from '../meetingIndex/meetingTexts';
import { MeetingsPageFrame } from './listPages';

const openItems = computed(() => {
  const tasks = tasksByPath.value;
  const byName = new Map(Array.from(tasks.values(), (task) => [searchKey(noteNameOf(task.path)), task]));
  return meetings.value.flatMap((meeting) => {
    const links = meetingFindings.value.get(meeting.path)?.actionLinks ?? [];
    return links.flatMap((target, index) => {
      const task = tasks.get(target) ?? tasks.get(`${target}.md`) ?? byName.get(searchKey(target));
      return task && !task.done ? { key: `${index} ${meeting.path}`, task, meeting } : [];
    });
  });
});

/** The open tasks that were made of the action items of meetings. */
export function ActionItemsPage() {
  useMeetingTexts();
  return (
    <MeetingsPageFrame title="Action items">
      {openItems.value.length === 0 && areMeetingsRead.value && (
        <NoticeBlock
          icon="square-check"
          title="No open action items."
          body="Use → Create task on a meeting's action items."
        />
      )}
      {openItems.value.map(({ key, task, meeting }) => (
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
    </MeetingsPageFrame>
  );
}
