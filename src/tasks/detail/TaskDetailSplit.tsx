import type { ComponentChildren } from 'preact';
import { useState } from 'preact/hooks';
import { taskDetailWidthBounds } from '../../state/stateLimits';
import { patchWorkspaceState, workspaceState } from '../../state/workspaceState';
import { selectedTaskPaths } from '../view/selection';
import { taskDetailMode } from './openTaskDetail';
import { TaskDetail } from './TaskDetail';
import { WidthGrip } from './WidthGrip';

function pathInSplit(): string | undefined {
  if (taskDetailMode() !== 'split' || selectedTaskPaths.value.size !== 1) return undefined;
  return [...selectedTaskPaths.value][0];
}

/**
 * Puts the detail of the one selected task beside a list, where the user wants it there. The list keeps its place in
 * the tree, and so its focus and its scrolling, when the column comes and goes.
 */
export function TaskDetailSplit({ children }: { readonly children: ComponentChildren }) {
  const [width, setWidth] = useState(() => workspaceState().tasks.detailWidth);
  const path = pathInSplit();
  return (
    <div class={path === undefined ? 'orvu-tasks-whole' : 'orvu-tasks-split'} style={{ '--detail-w': `${width}px` }}>
      {children}
      {path !== undefined && (
        <>
          <WidthGrip
            label="Resize the detail column"
            width={width}
            min={taskDetailWidthBounds.min}
            max={taskDetailWidthBounds.max}
            onMove={setWidth}
            onWidth={(detailWidth) => patchWorkspaceState({ tasks: { ...workspaceState().tasks, detailWidth } })}
          />
          <div class="orvu-tasks-detail orvu-scroll">
            <TaskDetail path={path} />
          </div>
        </>
      )}
    </div>
  );
}
