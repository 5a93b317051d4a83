import { computed, type ReadonlySignal, signal } from '@preact/signals';
import { onVaultChanges } from '../../bridge/vaultChanges';
import { vaultTree } from '../../bridge/vaultTree';
import { groupBy } from '../../shared/groupBy';
import { NoteChanges } from '../../shared/NoteChanges';
import { keepSameList, sameItems, stableList } from '../../shared/sameItems';
import { withFallback } from '../../shared/withFallback';
import { linkResolver } from '../vault/linkTargets';
import { hasKnownProperties, propertiesRevision } from '../vault/propertiesRevision';
import { schemaChanges, schemaRevision } from '../vault/revisions';
import { noTasks, readTasks, type TaskIndex, type TaskMap } from './readTasks';
import { taskVocabularyCached } from './taskVocabulary';

const revision = signal(0);

/** Goes up after every write to a task, and when notes change that may be tasks. */
export const taskRevision: ReadonlySignal<number> = revision;

/** The notes that raised it, by its value, and those among them that may be no task any more. */
const changes = new NoteChanges();
const otherChanges = new NoteChanges();

/**
 * Has the tasks read again. Who knows which notes changed names them, and spares the host reading all others; with
 * `stayTasks`, also listing them.
 */
export function bumpTaskRevision(paths?: readonly string[], { stayTasks = false } = {}): void {
  const next = revision.peek() + 1;
  changes.add(next, paths);
  if (!stayTasks) otherChanges.add(next, paths);
  revision.value = next;
}

interface ReadState {
  /** After a change of any of these, every task may be another. Empty after a refusal. */
  readonly inputs: readonly unknown[];
  readonly revision: number;
  readonly schemaRevision: number;
  readonly properties: number;
  readonly index: TaskIndex;
}

/** What the map was last worked out from, so that only what changed since is read. */
let last: ReadState = { inputs: [], revision: 0, schemaRevision: 0, properties: 0, index: noTasks };

/** Every task, by its path; those known last while the host refuses. A record stays the same object while it says the same. */
export const tasksByPath: ReadonlySignal<TaskMap> = computed(() => {
  const now = {
    revision: revision.value,
    schemaRevision: schemaRevision.value,
    properties: propertiesRevision.value,
  };
  const vocabulary = taskVocabularyCached();
  const inputs = [vaultTree.value, vocabulary];
  const isSame = sameItems(inputs, last.inputs);
  const [changed, saved] = [changes.since(last.revision), schemaChanges.since(last.schemaRevision)];
  const stale = isSame && changed && saved ? new Set([...changed, ...saved]) : null;
  const others = otherChanges.since(last.revision);
  const edited = new Set([...(changed ?? [])].filter((path) => !others?.has(path) && !saved?.has(path)));
  // Other words make no task of a note.
  const isNews =
    stale === null ||
    now.properties !== last.properties ||
    [...stale].some((path) => last.index.tasks.has(path) || !hasKnownProperties(path));
  const index = isNews ? withFallback(() => readTasks(last.index, stale, edited, vocabulary), null) : last.index;
  last = { ...now, inputs: index ? inputs : [], index: index ?? last.index };
  return last.index.tasks;
});

/** All tasks, in the host's order. */
export const allTasks = stableList(() => [...tasksByPath.value.values()]);

const taskPaths = stableList(() => [...tasksByPath.value.keys()]);

export const taskPathSet: ReadonlySignal<ReadonlySet<string>> = computed(() => new Set(taskPaths.value));

interface TaskLinks {
  readonly parent: ReadonlyMap<string, string>;
  readonly children: ReadonlyMap<string, readonly string[]>;
}

/** What a link's target depends on. */
const wholeIndex = () => [schemaRevision.value, vaultTree.value];

/** Unlike `resolveLinkTarget`, it outlasts a write to a task: finishing one doesn't look up every parent again. */
const linkedTask = linkResolver(wholeIndex);

let lastLinks: TaskLinks = { parent: new Map(), children: new Map() };

/**
 * A task's parent is the first of its `projects` that is another task. Two tasks are never each other's parent, but a
 * longer ring can be there. The maps, and each list of children, stay the same objects while they say the same.
 */
const taskProjectLinks: ReadonlySignal<TaskLinks> = computed(() => {
  wholeIndex();
  const parent = findParents(tasksByPath.value);
  const isSame =
    parent.size === lastLinks.parent.size &&
    [...parent].every(([path, target]) => lastLinks.parent.get(path) === target);
  if (!isSame) lastLinks = { parent, children: childrenByParent(parent, lastLinks.children) };
  return lastLinks;
});

function findParents(tasks: TaskMap): ReadonlyMap<string, string> {
  const parent = new Map<string, string>();
  for (const { path, projects } of tasks.values()) {
    for (const link of projects) {
      const target = linkedTask(link, path);
      if (target === null || target === path || !tasks.has(target) || parent.get(target) === path) continue;
      parent.set(path, target);
      break;
    }
  }
  return parent;
}

function childrenByParent(parent: TaskLinks['parent'], known: TaskLinks['children']): TaskLinks['children'] {
  const children = groupBy(parent.keys(), (path) => parent.get(path) ?? '');
  return new Map([...children].map(([path, list]) => [path, keepSameList(known.get(path) ?? [], list)]));
}

export const taskParentOf = computed(() => taskProjectLinks.value.parent);

export const taskChildrenOf = computed(() => taskProjectLinks.value.children);

/** How many of a task's subtasks are done; undefined when it has none. */
export function projectProgress(path: string): { readonly done: number; readonly total: number } | undefined {
  const children = taskChildrenOf.value.get(path);
  if (!children) return undefined;
  const tasks = tasksByPath.value;
  return { done: children.filter((child) => tasks.get(child)?.done).length, total: children.length };
}

/** Follows changed files. Any note counts: it may just have become a task. */
export function startTaskMap(): void {
  onVaultChanges((events) => {
    const paths = events.map((event) => event.path).filter((path) => !path.startsWith('.orvu/'));
    if (paths.length > 0) bumpTaskRevision(paths);
  });
}
