import { snapshot } from './snapshot';
import { TargetList } from './TargetList';

const groups = [
  ['smart', null],
  ['saved', 'Views'],
  ['folder', 'Folders'],
] as const;

/** The tab of tasks: every list that the page knows, with its count. */
export function TaskLists() {
  const { scopes = [], taskListColours } = snapshot.value ?? {};
  const sections = groups.map(([group, title]) => ({
    title,
    targets: scopes
      .filter((scope) => scope.group === group)
      .map((scope) => ({ ...scope, kind: 'tasks' as const, hue: taskListColours ? scope.hue : null })),
  }));
  return <TargetList title="Tasks" icon="list-checks" sections={sections} />;
}
