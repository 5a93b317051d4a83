import { computed, type ReadonlySignal } from '@preact/signals';
import { frontmatterText } from '../../bridge/frontmatterValues';
import { readTypeIndex } from '../../bridge/indexLookups';
import type { BuiltinType } from '../../bridge/records/schema';
import { vaultTree } from '../../bridge/vaultTree';
import { sameItems } from '../../shared/sameItems';
import { withFallback } from '../../shared/withFallback';
import { currentNoteMeta } from './currentNoteMeta';
import { declaredPropertyType, reservedTypeKey, reservedTypeProperty, typePropertyUsable } from './reservedProperties';
import { changedNotesReader, propertyTypeRevision } from './revisions';

type TypeIndex = ReadonlyMap<string, string>;

const noTypes: TypeIndex = new Map();
let lastIndex = noTypes;

/** After a change of any of these, every note may have another type. Empty after a refusal. */
let lastInputs: readonly unknown[] = [];
const changedNotes = changedNotesReader();

/** Path to the type of every note that has one. It stays the same object while it says the same. */
export const noteTypeIndex: ReadonlySignal<TypeIndex> = computed(() => {
  const notes = changedNotes();
  const inputs = [vaultTree.value, propertyTypeRevision.value];
  if (sameItems(inputs, lastInputs) && notes?.every(keepsType)) return lastIndex;
  const isUnread = vaultTree.value.length === 0 && propertyTypeRevision.value === 0;
  const index = isUnread ? noTypes : withFallback(readTypeIndex, null);
  lastInputs = index ? inputs : [];
  if (!sameTypes(index ?? noTypes, lastIndex)) lastIndex = index ?? noTypes;
  return lastIndex;
});

/** Whether a note still has the type that the index names: reading those of a whole vault takes long. */
function keepsType(path: string): boolean {
  const meta = withFallback(() => currentNoteMeta(path), null);
  return meta !== null && frontmatterText(meta.frontmatter[reservedTypeKey]) === (lastIndex.get(path) ?? null);
}

function sameTypes(a: TypeIndex, b: TypeIndex): boolean {
  return a.size === b.size && [...a].every(([path, type]) => b.get(path) === type);
}

/** The types of notes that the app knows by itself. */
export function builtinTypes(): readonly BuiltinType[] {
  return reservedTypeProperty()?.builtins ?? [];
}

function builtinType(id: string): BuiltinType | undefined {
  return builtinTypes().find((type) => type.id === id);
}

/** The icon of a built-in type; no other type has one. */
export function builtinTypeIcon(id: string): string | undefined {
  return builtinType(id)?.icon;
}

/** The icon that a note has by its type, unless the vault means something else by "type". */
export function typeIconForPath(path: string): string | undefined {
  const id = noteTypeIndex.value.get(path);
  return id !== undefined && typePropertyUsable() ? builtinTypeIcon(id) : undefined;
}

/** What a type is called. */
export function typeLabel(id: string): string {
  return builtinType(id)?.label ?? id;
}

/** A type that a note or a folder can be given. */
export interface TypeChoice {
  readonly id: string;
  readonly label: string;
  readonly icon?: string;
  readonly blurb: string;
  readonly builtin: boolean;
}

/** The built-in types, then those that the vault declares. */
export function typeChoices(): readonly TypeChoice[] {
  const declared = [...new Set(declaredPropertyType(reservedTypeKey)?.options)].filter((id) => !builtinType(id));
  return [
    ...builtinTypes().map((type) => ({ ...type, builtin: true })),
    ...declared.map((id) => ({ id, label: id, blurb: '', builtin: false })),
  ];
}
