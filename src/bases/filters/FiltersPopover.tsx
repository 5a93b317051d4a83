import { useState } from 'preact/hooks';
import type { FilterNode } from '../../bridge/records/bases';
import { TextButton } from '../../shared/controls/TextButton';
import { closePopover } from '../../shared/popover/popoverState';
import type { FilterProperties } from './ConditionRow';
import { FilterSection } from './FilterSection';
import { asGroup, normaliseFilterTree, pruneEmptyGroups, sameFilterTree } from './filterTree';

interface FiltersPopoverProps extends FilterProperties {
  readonly fileFilters: FilterNode | null;
  readonly viewFilters: FilterNode | null;
  readonly viewName: string;
  /** Is given the trees that were edited. Answers whether they were written; the editor stays open when not. */
  readonly onApply: (edited: EditedFilters) => boolean;
}

/** Undefined for a tree that wasn't touched. */
interface EditedFilters {
  readonly file: FilterNode | null | undefined;
  readonly view: FilterNode | null | undefined;
}

/** A tree as it is edited, and the stored one that it began with. */
function useFilterDraft(stored: FilterNode | null) {
  const [base, setBase] = useState(stored);
  const [group, setGroup] = useState(asGroup(stored));
  const isEdited = !sameFilterTree(pruneEmptyGroups(group), pruneEmptyGroups(asGroup(base)));
  return {
    group,
    setGroup,
    edited: isEdited ? normaliseFilterTree(base, group) : undefined,
    isOutdated: isEdited && !sameFilterTree(asGroup(stored), asGroup(base)),
    /** Has the next "Apply" replace what is stored now. */
    accept: () => setBase(stored),
  };
}

/** The filters of all views and of the selected one. Nothing is written before "Apply". */
export function FiltersPopover({ fileFilters, viewFilters, viewName, onApply, ...properties }: FiltersPopoverProps) {
  const file = useFilterDraft(fileFilters);
  const view = useFilterDraft(viewFilters);
  const [warning, setWarning] = useState(false);
  const apply = () => {
    const outdated = [file, view].filter(({ isOutdated }) => isOutdated);
    setWarning(outdated.length > 0);
    for (const draft of outdated) draft.accept();
    if (outdated.length === 0 && onApply({ file: file.edited, view: view.edited })) closePopover();
  };
  return (
    <>
      <div class="orvu-popover-head">Filters</div>
      <FilterSection
        title="All views"
        empty="No filters on the base. Each view filters on its own."
        group={file.group}
        onChange={file.setGroup}
        {...properties}
      />
      <FilterSection
        title={`This view · ${viewName}`}
        empty="No filters on this view."
        group={view.group}
        onChange={view.setGroup}
        {...properties}
      />
      {warning && (
        <p class="orvu-base-hint mod-warning" role="alert">
          These filters were changed elsewhere meanwhile, and nothing was written. “Apply” now replaces them with yours.
        </p>
      )}
      <div class="orvu-base-foot mod-end">
        <TextButton label="Cancel" onClick={closePopover} />
        <TextButton label="Apply" mods="mod-primary" onClick={apply} />
      </div>
    </>
  );
}
