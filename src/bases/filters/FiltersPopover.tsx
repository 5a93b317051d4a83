import type { RefObject } from 'preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import type { FilterNode } from '../../bridge/records/bases';
import { TextButton } from '../../shared/controls/TextButton';
import { closePopover } from '../../shared/popover/popoverState';
import type { FilterProperties } from './ConditionRow';
import { FilterSection } from './FilterSection';
import { asGroup, type FilterGroup, normaliseFilterTree, pruneEmptyGroups, sameFilterTree } from './filterTree';

interface FiltersPopoverProps extends FilterProperties {
  readonly fileFilters: FilterNode | null;
  readonly viewFilters: FilterNode | null;
  readonly viewName: string;
  /** Is given the trees that were edited. Answers whether they were written; the editor stays open when not. */
  readonly onApply: (edited: EditedFilters) => boolean;
  /** Where edits stay that were neither applied nor cancelled. */
  readonly unapplied: RefObject<UnappliedFilters | null>;
}

/** An edited tree, and the stored one that it began with. */
interface FilterDraft {
  readonly base: FilterNode | null;
  readonly group: FilterGroup;
}

/** The trees that were edited and not applied. Undefined for one that wasn't touched: it is read again. */
export interface UnappliedFilters {
  readonly viewName: string;
  readonly file: FilterDraft | undefined;
  readonly view: FilterDraft | undefined;
}

/** Undefined for a tree that wasn't touched. */
interface EditedFilters {
  readonly file: FilterNode | null | undefined;
  readonly view: FilterNode | null | undefined;
}

function useFilterDraft(stored: FilterNode | null, begun: FilterDraft | undefined) {
  const [base, setBase] = useState(begun ? begun.base : stored);
  const [group, setGroup] = useState(begun?.group ?? asGroup(stored));
  const isEdited = !sameFilterTree(pruneEmptyGroups(group), pruneEmptyGroups(asGroup(base)));
  return {
    base,
    group,
    setGroup,
    edited: isEdited ? normaliseFilterTree(base, group) : undefined,
    isOutdated: isEdited && !sameFilterTree(asGroup(stored), asGroup(base)),
    /** Has the next "Apply" replace what is stored now. */
    accept: () => setBase(stored),
  };
}

/** The filters of all views and of the selected one. Nothing is written before "Apply". */
export function FiltersPopover({
  fileFilters,
  viewFilters,
  viewName,
  onApply,
  unapplied,
  ...properties
}: FiltersPopoverProps) {
  const [begun] = useState(unapplied.current?.viewName === viewName ? unapplied.current : null);
  const file = useFilterDraft(fileFilters, begun?.file);
  const view = useFilterDraft(viewFilters, begun?.view);
  const [warning, setWarning] = useState(false);
  const isSettled = useRef(false);
  const [editedFile, editedView] = [file, view].map((draft) => (draft.edited === undefined ? undefined : draft));
  const isEdited = Boolean(editedFile ?? editedView);
  useLayoutEffect(() => {
    unapplied.current = isEdited && !isSettled.current ? { viewName, file: editedFile, view: editedView } : null;
  });
  const settle = () => {
    isSettled.current = true;
    unapplied.current = null;
    closePopover();
  };
  const apply = () => {
    const outdated = [file, view].filter(({ isOutdated }) => isOutdated);
    setWarning(outdated.length > 0);
    for (const draft of outdated) draft.accept();
    if (outdated.length === 0 && onApply({ file: file.edited, view: view.edited })) settle();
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
      {begun && isEdited && !warning && <p class="orvu-base-hint">These edits are not applied yet.</p>}
      {warning && (
        <p class="orvu-base-hint mod-warning" role="alert">
          These filters were changed elsewhere meanwhile, and nothing was written. “Apply” now replaces them with yours.
        </p>
      )}
      <div class="orvu-base-foot mod-end">
        <TextButton label="Cancel" onClick={settle} />
        <TextButton label="Apply" mods="mod-primary" onClick={apply} />
      </div>
    </>
  );
}
