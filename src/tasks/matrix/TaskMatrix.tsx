/*
 * Sorts tasks into four quadrants and lets the user move them between quadrants by drag, menu or
 * number key. On each render the tasks are filtered, sorted and grouped, then cut to a limit per
 * quadrant, and the cards are drawn in growing portions. A move changes the task itself; the card
 * changes its place only when the changed tasks come back through the props. One card at a time is
 * the tab stop, and a ref carries the focus over a render to a card that isn't drawn yet.
 */
import type { ComponentChildren } from 'preact';
import { useCallback, useLayoutEffect, useRef, useState } from 'preact/hooks';
import { classNames } from '../../shared/classNames';
import { IconButton } from '../../shared/controls/IconButton';
import { TextButton } from '../../shared/controls/TextButton';
import { groupBy } from '../../shared/groupBy';
import { ListEnd, screenfulOfCards, useGrowingCount } from '../../shared/growingList';
import { Icon } from '../../shared/icons/Icon';
import { type MenuItem, openMenu } from '../../shared/menu/menuState';
import { preferences } from '../../state/settings/preferences';
import { type TaskList, taskListKey } from '../../state/tasks/taskLists';
import type { TaskRecord } from '../../state/tasks/taskRecord';
import { taskVocabularyCached } from '../../state/tasks/taskVocabulary';
import { today } from '../../state/today';
import { openTaskDetail } from '../detail/openTaskDetail';
import { sortTasks } from '../order/sortTasks';
import { createTaskInView } from '../quickAdd/quickAddTask';
import { TaskLineInput } from '../quickAdd/TaskLineInput';
import { CardMoves, TaskCard } from '../rows/TaskCard';
import { useTaskDrop } from '../rows/taskDrag';
import { allQuadrants, itemByArrow } from './matrixFocus';
import { moveTaskToQuadrant, patchForQuadrant } from './moveToQuadrant';
import { isUnsortedTask, matrixQuadrant, type Quadrant, quadrantNames } from './quadrants';

/** Cards of a quadrant that are shown until all are asked for. */
const matrixQuadrantLimit = 200;

/**
 * Keyed by quadrant number: 1 and 3 are urgent, 1 and 2 important. The axis labels must tell the
 * same story.
 */
const quadrantTexts = {
  1: { subtitle: 'Urgent · Important', empty: 'Nothing on fire.' },
  2: { subtitle: 'Not urgent · Important', empty: 'Plan deep work here.' },
  3: { subtitle: 'Urgent · Not important', empty: 'Batch or hand these off.' },
  4: { subtitle: 'Not urgent · Not important', empty: 'Let these go.' },
} as const;

const axisLabels = { left: 'Urgent', right: 'Not urgent', top: 'Important', bottom: 'Not important' };

/**
 * Gives the tasks of each quadrant. One without tasks may have no entry, so callers fall back to
 * an empty list or zero.
 */
function placeTasks(tasks: readonly TaskRecord[]): ReadonlyMap<Quadrant, readonly TaskRecord[]> {
  const rules = preferences.value.taskMatrix;
  // Read while the matrix renders, so a new day places the tasks again: one that was not urgent
  // yesterday may be so today.
  const [vocabulary, day] = [taskVocabularyCached(), today.value];
  // Unsorted tasks are dropped before grouping, so they don't count in a quadrant's badge either.
  const placed = rules.showUnsorted ? tasks : tasks.filter((task) => !isUnsortedTask(task));
  return groupBy(sortTasks(placed, rules.sort), (task) => matrixQuadrant(task, rules, vocabulary, day));
}

/**
 * The menu item for moving a task, used by the context menu here and by the cards' own menu. The
 * quadrant the task is in is left out.
 */
function moveToItem(path: string, from: Quadrant): MenuItem {
  const items = allQuadrants
    .filter((q) => q !== from)
    .map((q) => ({ label: quadrantNames[q], run: () => moveTaskToQuadrant(path, q) }));
  return { label: 'Move to', icon: 'move-right', items };
}

interface TaskMatrixProps {
  readonly tasks: readonly TaskRecord[];
  readonly view: TaskList;
  /** The path of the task that was made last here: its card is drawn, wherever it stands. */
  readonly added: string | null;
}

/** Tasks in four quadrants, by importance and urgency. Moving one rewrites its priority, flag or dates. */
export function TaskMatrix({ tasks, view, added }: TaskMatrixProps) {
  // One quadrant at a time has the line for new tasks; opening it in another closes the first.
  const [addingIn, setAddingIn] = useState<Quadrant | null>(null);
  // The quadrants whose "Show all" was pressed. It is component state, so a matrix that is mounted
  // anew starts with the limit again.
  const [whole, setWhole] = useState<readonly Quadrant[]>([]);
  const [focused, setFocused] = useState<string | null>(null);
  const matrix = useRef<HTMLDivElement>(null);
  // A ref and not state, because setting or clearing it must not cause a render of its own.
  const refocus = useRef<string | null>(null);
  // Paths may hold quotes or backslashes, which would break the selector without the escape. Does
  // nothing when the card isn't drawn.
  const focusItem = (path: string) =>
    matrix.current?.querySelector<HTMLElement>(`[data-matrix-path="${CSS.escape(path)}"]`)?.focus();
  // Has no dependency list, so it runs after every render, once the cards are in the document.
  // Clearing the request afterwards keeps later renders from pulling the focus back.
  useLayoutEffect(() => {
    if (refocus.current !== null) focusItem(refocus.current);
    refocus.current = null;
  });

  const placed = placeTasks(tasks);
  // A limit of undefined makes `slice` return everything. With 350 tasks the quadrant shows 200
  // and offers "Show all 350" until that is pressed.
  const shownIn = (q: Quadrant) => placed.get(q)?.slice(0, whole.includes(q) ? undefined : matrixQuadrantLimit) ?? [];
  // All cards in quadrant order. The index of a quadrant's first card here is thus the number of
  // cards before it, which is taken off the screenful to get how many of its own are drawn at
  // first.
  const shown = allQuadrants.flatMap(shownIn);
  // Falls back to the first card when the focused one has gone or lies beyond the limit; otherwise
  // the Tab key could find no way into the matrix.
  const tabStop = shown.find(({ path }) => path === focused) ?? shown[0];

  const onItemKey = (event: KeyboardEvent, path: string, q: Quadrant, index: number) => {
    const numbered = allQuadrants.find((other) => String(other) === event.key);
    // Keys pressed on a card's own buttons bubble up to here and must stay theirs. Other keys
    // return before `preventDefault` and keep their normal effect.
    if (event.target !== event.currentTarget || !(numbered || /^(Enter|Arrow\w+)$/.test(event.key))) return;
    event.preventDefault();
    // Looks among the cards within the limit, whether or not they are drawn yet.
    const next = itemByArrow(event.key, q, index, shownIn);
    if (next) {
      // Far down in the next quadrant it isn't drawn yet.
      refocus.current = next.path;
      // Besides moving the tab stop, this raises `atLeast` for the quadrant, so the card is drawn
      // in the very render after which the effect focuses it.
      setFocused(next.path);
    } else if (event.key === 'Enter') openTaskDetail(path);
    else if (numbered && numbered !== q) {
      // Asked for before the move, since the card is built anew in its other quadrant and the old
      // element loses the focus.
      refocus.current = path;
      moveTaskToQuadrant(path, numbered);
    }
  };
  // `index` is the card's place in its own quadrant, from which the arrow keys find the next one.
  const item = (task: TaskRecord, q: Quadrant, index: number) => (
    // biome-ignore lint/a11y/noStaticElementInteractions: one stop of a roving focus, around a card's own buttons
    <div
      key={task.path}
      class="orvu-matrix-item"
      data-matrix-path={task.path}
      tabIndex={task === tabStop ? 0 : -1}
      onFocus={() => setFocused(task.path)}
      onKeyDown={(event) => onItemKey(event, task.path, q, index)}
      onContextMenu={(event) => {
        // Keeps the browser's own menu from opening over this one.
        event.preventDefault();
        openMenu({ x: event.clientX, y: event.clientY }, [moveToItem(task.path, q)]);
      }}
    >
      <TaskCard task={task} today={today.value} />
    </div>
  );
  return (
    <div ref={matrix} class="orvu-matrix orvu-scroll">
      {Object.entries(axisLabels).map(([side, label]) => (
        <span key={side} class="orvu-matrix-axis" data-side={side}>
          {label}
        </span>
      ))}
      {allQuadrants.map((q) => {
        // `count` covers all tasks of the quadrant, `cards` only those within the limit. The badge
        // and the "Show all" button need the difference.
        const [count, cards] = [placed.get(q)?.length ?? 0, shownIn(q)];
        // Draws as far as the later of the added and the focused card: at indexes 12 and 57 this
        // is 58. With neither here, -1 + 1 gives 0, and nothing extra is forced.
        const atLeast = cards.findLastIndex(({ path }) => path === added || path === focused) + 1;
        return (
          <QuadrantSection key={q} q={q} count={count} onAdd={() => setAddingIn(q)}>
            {addingIn === q && <QuadrantQuickAdd view={view} q={q} onClose={() => setAddingIn(null)} />}
            {addingIn !== q && count === 0 && <p class="orvu-matrix-empty">{quadrantTexts[q].empty}</p>}
            <QuadrantCards
              cards={cards.map((task, index) => item(task, q, index))}
              inSight={Math.max(0, screenfulOfCards - (cards[0] ? shown.indexOf(cards[0]) : 0))}
              atLeast={atLeast}
            >
              {count > cards.length && (
                <TextButton label={`Show all ${count}`} mods="mod-ghost" onClick={() => setWhole([...whole, q])} />
              )}
            </QuadrantCards>
          </QuadrantSection>
        );
      })}
    </div>
  );
}

interface QuadrantCardsProps {
  readonly cards: readonly ComponentChildren[];
  /** How many are in sight as the matrix opens. */
  readonly inSight: number;
  /** How many are drawn wherever the list is scrolled to. */
  readonly atLeast: number;
  /** Stands behind the last card. */
  readonly children: ComponentChildren;
}

/**
 * Draws the first cards and, while more remain, a marker that asks for the next portion when it
 * comes near. The children, the "Show all" button, appear only once every card handed in is drawn.
 */
function QuadrantCards({ cards, inSight, atLeast, children }: QuadrantCardsProps) {
  const { count, grow } = useGrowingCount(inSight, atLeast);
  // The count as key gives a fresh marker after each growth, so it can report being near again
  // even if it hardly moved.
  return (
    <>
      {cards.slice(0, count)}
      {cards.length > count ? <ListEnd key={count} onNear={grow} /> : children}
    </>
  );
}

interface QuadrantSectionProps {
  readonly q: Quadrant;
  readonly count: number;
  readonly onAdd: () => void;
  readonly children: ComponentChildren;
}

/**
 * The frame of a quadrant. It is also the drop target: the path of a dropped task goes to the same
 * move as the menu and the keys use.
 */
function QuadrantSection({ q, count, onAdd, children }: QuadrantSectionProps) {
  const { isOver, handlers } = useTaskDrop(true, (path) => moveTaskToQuadrant(path, q));
  // Kept stable per quadrant, as a new function on each render would be a new context value and
  // draw every card that reads it again.
  const movesOf = useCallback((path: string) => [moveToItem(path, q), 'sep' as const], [q]);
  const name = quadrantNames[q];
  return (
    <section class={classNames('orvu-matrix-quadrant', isOver && 'is-drop')} aria-label={name} data-q={q} {...handlers}>
      <div class="orvu-matrix-head">
        <span class="orvu-matrix-disc" aria-hidden="true">
          {q}
        </span>
        <h3>{name}</h3>
        <span class="orvu-matrix-subtitle">{quadrantTexts[q].subtitle}</span>
        <span class="orvu-badge mod-count orvu-tnum">{count}</span>
        <IconButton icon="plus" label={`New task in ${name}`} onClick={onAdd} />
      </div>
      <div class="orvu-matrix-body">
        <CardMoves.Provider value={movesOf}>{children}</CardMoves.Provider>
      </div>
    </section>
  );
}

interface QuadrantQuickAddProps {
  readonly view: TaskList;
  readonly q: Quadrant;
  readonly onClose: () => void;
}

/** The line for new tasks of a quadrant: each gets what places it there. */
function QuadrantQuickAdd({ view, q, onClose }: QuadrantQuickAddProps) {
  // Serves as label and placeholder. The draft key below comes from the view alone, so it is the
  // same in each quadrant. A line for which no task was made gives null, and `onAdd` then answers
  // false.
  const label = `New task in ${quadrantNames[q]}`;
  return (
    <div class="orvu-task-add is-open">
      <Icon name="plus" size={14} />
      <TaskLineInput
        class="orvu-task-compose-input"
        label={label}
        placeholder={label}
        draft={taskListKey(view)}
        onAdd={(line) => createTaskInView(view, line, (task) => patchForQuadrant(task, q)) !== null}
        onClose={onClose}
      />
    </div>
  );
}
