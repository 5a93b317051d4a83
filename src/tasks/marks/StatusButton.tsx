// biome-ignore-all lint/security/noDangerouslySetInnerHtml: the shapes are fixed texts, which the editor's widgets draw too
import { useRef } from 'preact/hooks';
import { statusIconSvg } from '../../shared/icons/statusIcon';
import { ignoreSecondTap } from '../../shared/secondTap';
import { pathAfter } from '../../state/tasks/renameTask';
import { statusGlyph, statusLabel } from '../../state/tasks/taskGlyphs';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { hasJustMovedOn, toggleTaskDone } from '../../state/tasks/taskStatus';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { openTaskStatusMenu } from './markMenus';

const typedTitle = () => document.querySelector<HTMLElement>('[data-task-title]:focus');

interface StatusButtonProps {
  readonly task: TaskRecord;
  /**
   * For chips. Their style sheet draws the ring of an open task and the tick of a done one: a month has a hundred, and as
   * SVG each costs as much as its title.
   */
  readonly isSmall?: boolean;
}

/** A task's status: a tap finishes or reopens it, the context menu has every status. The row around it hears of neither. */
export function StatusButton({ task, isSmall = false }: StatusButtonProps) {
  const vocabulary = taskVocabularyCached();
  const glyph = statusGlyph(hasJustMovedOn(task) ? (vocabulary.completed[0] ?? null) : task.status, vocabulary);
  const label = statusLabel(task.status);
  // Only a completion that happens before the user's eyes is animated, not a done task that scrolls into view.
  const seen = useRef({ kind: glyph.kind, isCompleting: false });
  if (seen.current.kind !== glyph.kind) seen.current = { kind: glyph.kind, isCompleting: glyph.kind === 'done' };
  const isPlain = isSmall && (glyph.kind === 'todo' || (glyph.kind === 'done' && !seen.current.isCompleting));

  function openStatuses(event: Event, x: number, y: number): void {
    event.preventDefault();
    event.stopPropagation();
    openTaskStatusMenu(task, { x, y });
  }

  return (
    <button
      type="button"
      class="orvu-task-status"
      data-kind={glyph.kind}
      data-completing={seen.current.isCompleting ? '' : undefined}
      title={label}
      aria-label={label}
      // The title keeps the focus until the click: a renamed task is drawn anew, without the button that was pressed.
      onMouseDown={(event) => typedTitle() && event.preventDefault()}
      onClick={(event) => {
        event.stopPropagation();
        // The task may leave at once, and the next one's ring take its place.
        ignoreSecondTap();
        // A title that is being typed is stored first, which may rename the file.
        toggleTaskDone(pathAfter(task.path, () => typedTitle()?.blur()));
      }}
      onContextMenu={(event) => openStatuses(event, event.clientX, event.clientY)}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || !event.altKey) return;
        const { left, bottom } = event.currentTarget.getBoundingClientRect();
        openStatuses(event, left, bottom);
      }}
      onTransitionEnd={({ target, currentTarget }) => {
        if (!(target instanceof Element && target.matches('.orvu-status-disc'))) return;
        seen.current.isCompleting = false;
        currentTarget.removeAttribute('data-completing');
      }}
      dangerouslySetInnerHTML={{
        __html: isPlain ? '' : statusIconSvg(glyph, isSmall ? 12 : 14),
      }}
    />
  );
}
