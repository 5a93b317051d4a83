import type { BaseViewConfig, EvaluatedView } from '../bridge/records/bases';
import type { PropertySchema } from '../bridge/records/schema';
import type { PropertyValue } from '../bridge/records/vault';

/** Writes one property of a note, and answers whether it was written. */
export type WriteCell = (path: string, key: string, value: PropertyValue) => boolean;

/** Sets keys of the selected view, in one edit. */
export type SetViewKeys = (pairs: readonly (readonly [key: string, value: unknown])[]) => void;

/** Opens the Properties popover at an element, with a column's heading ready to be changed. */
export type OpenColumnPanel = (anchor: HTMLElement, columnId: string) => void;

/** What every layout is given; each takes what it needs. */
export interface LayoutProps {
  /** Narrowed by the search. */
  readonly view: EvaluatedView;
  readonly tab: BaseViewConfig;
  readonly schema: PropertySchema;
  readonly onWrite: WriteCell;
  /** Missing, like `onColumn`, where the base can't be edited. */
  readonly onView?: SetViewKeys | undefined;
  readonly onColumn?: OpenColumnPanel | undefined;
  /** Makes a note that the view shows, with these properties besides. */
  readonly onNew: (properties: Readonly<Record<string, PropertyValue>>) => void;
}
