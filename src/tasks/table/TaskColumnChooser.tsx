import { classNames } from '../../shared/classNames';
import { IconButton } from '../../shared/controls/IconButton';
import { moveItem } from '../../shared/moveItem';
import { useDragReorder } from '../../shared/useDragReorder';
import { type TaskColumn, taskColumns } from '../../state/settings/taskViewSettings';
import { taskColumnCells } from './taskColumnCells';

interface TaskColumnChooserProps {
  readonly columns: readonly TaskColumn[];
  readonly onChange: (columns: TaskColumn[]) => void;
}

/** Ticks the columns of the table, and orders the shown ones: by dragging, or by a button, which a finger needs. */
export function TaskColumnChooser({ columns, onChange }: TaskColumnChooserProps) {
  const drag = useDragReorder((from, over) => {
    if (from !== over) onChange(moveItem(columns, from, Math.min(over, columns.length)));
  });
  return (
    <>
      <div class="orvu-popover-head">Columns</div>
      {[...columns, ...taskColumns.filter((column) => !columns.includes(column))].map((column, index) => {
        const isShown = index < columns.length;
        const { header } = taskColumnCells[column];
        return (
          // biome-ignore lint/a11y/noStaticElementInteractions: its button does what dragging does
          <div
            key={column}
            class={classNames('orvu-task-column', drag.sideOf(index) && 'is-drop-before')}
            {...(isShown && drag.source(index, column))}
            {...drag.target(index)}
            onDragLeave={drag.leave}
          >
            <label class="orvu-check-label">
              <input
                type="checkbox"
                class="orvu-checkbox"
                checked={isShown}
                onChange={() => onChange(isShown ? columns.toSpliced(index, 1) : [...columns, column])}
              />
              {header}
            </label>
            {isShown && index > 0 && (
              <IconButton
                icon="arrow-up"
                label={`Move ${header} up`}
                onClick={() => onChange(moveItem(columns, index, index - 1))}
              />
            )}
          </div>
        );
      })}
    </>
  );
}
