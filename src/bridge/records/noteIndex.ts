/** What the page asks of the index, and how it changes properties. Types only: both sides import them. */

import type { PropertySchema, ReservedProperty, TaskVocabulary } from './schema';
import type { DesignSystem, NoteMeta, PageLook, PropertyProblem, PropertyValue } from './vault';

export interface IndexCalls {
  meta(path: string): NoteMeta | null;
  /** Aligned with the paths. */
  metaBatch(paths: readonly string[]): readonly (NoteMeta | null)[];
  backlinks(path: string): readonly { readonly from: string }[];
  /** The path that a link text means, without brackets, "#…" and "|…". */
  resolveTarget(target: string): string | null;
  schema(): PropertySchema;
  /** Most used first. */
  tags(): readonly (readonly [name: string, count: number])[];
  /** Path to the text in the property `type`. */
  typeIndex(): Readonly<Record<string, string>>;
  reservedProperties(): readonly ReservedProperty[];
  propertySurvey(key: string, limit: number): { readonly total: number; readonly paths: readonly string[] };
  check(path: string): readonly PropertyProblem[];
  checkAll(): unknown;
  taskVocabulary(): TaskVocabulary;
  taskPaths(): readonly string[];
  designSystems(): readonly DesignSystem[];
  designSystemFor(path: string): DesignSystem | null;
  pageLook(path: string): PageLook | null;
  /** Changes one key and leaves the rest of the file as it is. Null removes the key. */
  propSet(path: string, key: string, value: PropertyValue): void;
  propRemove(path: string, key: string): void;
  /** The leading block of a new note in a folder, or "". */
  seedFrontmatter(folder: string): string;
  expandTemplate(text: string, title: string): string;
}
