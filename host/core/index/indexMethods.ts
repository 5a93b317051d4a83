/*
 * Builds the table of methods that answer questions about notes: their entries, links, tags,
 * types, schema and looks. Questions about content go to the index, those about declared
 * properties to the schema read from the vault. Changes of properties are written through the
 * vault and not into the index, which thus has to learn of them from the files.
 */
import type { IndexCalls } from '../../../src/bridge/records/noteIndex';
import type { ReservedProperty } from '../../../src/bridge/records/schema';
import type { Answers, MethodTable } from '../host';
import type { HostContext } from '../hostContext';
import { checkProperties } from '../properties/checkProperties';
import type { NewValue } from '../properties/editProperties';
import { vaultSchema } from '../properties/propertySchema';
import { setProperties } from '../properties/setProperties';
import { clockNow, expandTemplate } from './expandTemplate';
import { vaultLooks } from './looks';
import type { IndexedFile } from './noteIndex';
import { isTask, typeOf } from './noteTypes';
import { taskVocabulary } from './taskVocabulary';

const reservedProperties: readonly ReservedProperty[] = [
  {
    key: 'type',
    valueType: 'select',
    builtins: [
      { id: 'task', icon: 'circle-check-big', label: 'Task', blurb: 'Something to do, with a status and a day' },
      { id: 'meeting', icon: 'audio-lines', label: 'Meeting', blurb: 'A recorded conversation with its transcript' },
      { id: 'voice-note', icon: 'mic', label: 'Voice note', blurb: 'A thought spoken into the phone' },
    ],
  },
];

/** What notes say about themselves and each other, and changes of their properties. */
export function indexMethods({ vault, index }: HostContext): MethodTable {
  // A function, not a value: `check` and `taskVocabulary` call it for every request, so declared
  // properties that change later aren't frozen here.
  const schema = vaultSchema(vault);
  const { designSystems, designSystemFor, pageLook } = vaultLooks(vault, index);

  return {
    meta: (path: string) => index.meta(path),
    metaBatch: (paths: readonly string[]) => index.metaOfAll(paths),
    resolveTarget: (text: string) => index.find(text.trim()),
    backlinks: (path: string) => index.backlinks(path).map((from) => ({ from })),
    tags: () => countedTags(index.notes()),
    typeIndex() {
      const types = index.notes().map((note) => [note.meta.path, typeOf(note)] as const);
      // Notes without a type are left out instead of being listed with null.
      return Object.fromEntries(types.flatMap(([path, type]) => (type === null ? [] : [[path, type] as const])));
    },
    propertySurvey(key: string, limit: number) {
      // A task's `type: task` is the app's own doing, and no use of the key that could be in its way.
      const builtins = reservedProperties.find((reserved) => reserved.key === key)?.builtins ?? [];
      // `builtins` is empty for a key that isn't reserved, and then every note with the key
      // counts. `Object.hasOwn` keeps a key like "constructor" from matching every note.
      const paths = index
        .notes()
        .filter((note) => Object.hasOwn(note.meta.frontmatter, key) && !builtins.some(({ id }) => id === typeOf(note)))
        .map(({ meta }) => meta.path);
      // The total is taken before the cut, so it can exceed the number of paths.
      return { total: paths.length, paths: paths.slice(0, limit) };
    },
    schema,
    reservedProperties: () => reservedProperties,
    check: (path: string) => checkProperties(vault.text(path), path, schema()),
    taskVocabulary: () => taskVocabulary(schema()),
    taskPaths: () =>
      index
        .notes()
        .filter(isTask)
        .map(({ meta }) => meta.path),
    designSystems,
    designSystemFor,
    pageLook,
    // A missing value counts as null, which removes the property just as `propRemove` does.
    propSet: (path: string, key: string, value?: NewValue) => setProperties(vault, path, { [key]: value ?? null }),
    propRemove: (path: string, key: string) => setProperties(vault, path, { [key]: null }),
    seedFrontmatter: () => '',
    expandTemplate: (text: string, title: string) => expandTemplate(text, { title, ...clockNow() }),
  } satisfies Answers<Omit<IndexCalls, 'checkAll'>>;
}

/** With the number of notes that have each, most used first. */
function countedTags(notes: readonly IndexedFile[]): [tag: string, notes: number][] {
  const counts = new Map<string, number>();
  for (const { meta } of notes) for (const tag of meta.tags) counts.set(tag, (counts.get(tag) ?? 0) + 1);
  // Equal counts are ordered by name, so the answer doesn't depend on the order of the notes: b 2,
  // a 2, c 5 gives c, a, b. Two names are never equal here, being keys of one map.
  return [...counts].sort(([a, aCount], [b, bCount]) => bCount - aCount || (a < b ? -1 : 1));
}
