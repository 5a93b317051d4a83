import { useState } from 'preact/hooks';
import type { FilterNode } from '../../bridge/records/bases';
import { TextButton } from '../../shared/controls/TextButton';
import { closePopover } from '../../shared/popover/popoverState';
import type { FilterProperties } from './ConditionRow';
import { FilterSection } from './FilterSection';
import { asGroup, normaliseFilterTree } from './filterTree';

interface FiltersPopoverProps extends FilterProperties {
  readonly fileFilters: FilterNode | null;
  readonly viewFilters: FilterNode | null;
  readonly viewName: string;
  /** Answers whether they were written; the editor stays open when not. */
  readonly onApply: (fileTree: FilterNode | null, viewTree: FilterNode | null) => boolean;
}

/** The filters of all views and of the selected one. Nothing is written before "Apply". */
export function FiltersPopover({ fileFilters, viewFilters, viewName, onApply, ...properties }: FiltersPopoverProps) {
  const [fileGroup, setFileGroup] = useState(asGroup(fileFilters));
  const [viewGroup, setViewGroup] = useState(asGroup(viewFilters));
  const apply = () => {
    if (onApply(normaliseFilterTree(fileFilters, fileGroup), normaliseFilterTree(viewFilters, viewGroup)))
      closePopover();
  };
  return (
    <>
      <div class="orvu-popover-head">Filters</div>
      <FilterSection
        title="All views"
        empty="No filters on the base. Each view filters on its own."
        group={fileGroup}
        onChange={setFileGroup}
        {...properties}
      />
      <FilterSection
        title={`This view · ${viewName}`}
        empty="No filters on this view."
        group={viewGroup}
        onChange={setViewGroup}
        {...properties}
      />
      <div class="orvu-base-foot mod-end">
        <TextButton label="Cancel" onClick={closePopover} />
        <TextButton label="Apply" mods="mod-primary" onClick={apply} />
      </div>
    </>
  );
}
