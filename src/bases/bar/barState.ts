import type { RefObject } from 'preact';
import type { BaseEditOp, BaseResult, BaseViewConfig, EvaluatedView } from '../../bridge/records/bases';
import type { PropertySchema } from '../../bridge/records/schema';
import { type PropertyChoice, propertyChoices } from '../columns/propertyChoices';
import type { UnappliedFilters } from '../filters/FiltersPopover';

/** What the view bar and its popovers work on. */
export interface BarState {
  readonly editable: boolean;
  readonly result: BaseResult;
  readonly view: EvaluatedView;
  /** The view as the search has narrowed it. */
  readonly shown: EvaluatedView;
  /** The index of the selected view, which `tab` describes. */
  readonly active: number;
  readonly tab: BaseViewConfig;
  readonly schema: PropertySchema;
  /** `name` is needed where the view has it only since the last edit. */
  readonly onSelect: (index: number, name?: string) => void;
  /** Works out another view. */
  readonly evaluate: (index: number) => EvaluatedView | undefined;
  /** Answers whether the base was changed. */
  readonly onOps: (ops: readonly BaseEditOp[]) => boolean;
  /** The filters that were edited when a tap beside them closed their editor. */
  readonly unapplied: RefObject<UnappliedFilters | null>;
  /** Given for a file that is shown in a note. */
  readonly onOpenBase: (() => void) | undefined;
}

/** The tooltip of controls that are disabled for that reason. */
export const readOnlyViewText = 'This view cannot be edited';

/** The properties that the bar's editors offer. */
export function barChoices({ schema, result, view }: BarState): PropertyChoice[] {
  return propertyChoices(schema, result.formulas, view);
}

/** What a view is called. */
export function viewName({ name, type_raw }: BaseViewConfig): string {
  return name || type_raw;
}
