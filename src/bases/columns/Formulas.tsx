/*
 * Lists a base's formulas as editable rows: the stored ones, then drafts that live only in this
 * component's state until they are written. An edit is handed to `onOps` as one batch, and on a
 * commit its answer goes back to the row, which keeps the typed text when that is false. Renaming
 * and removing share `replace`, which gathers the changes to whatever refers to the formula's
 * column.
 */
import { useState } from 'preact/hooks';
import type { BaseEditOp } from '../../bridge/records/bases';
import { TextButton } from '../../shared/controls/TextButton';
import type { BarState } from '../bar/barState';
import { viewSet } from '../baseHost';
import { FormulaRow } from './FormulaRow';
import { replaceColumn } from './replaceColumn';

const columnOf = (name: string) => `formula.${name}`;

/** What a formula's column is headed with, where that isn't its name. Only a view that shows it can tell. */
function headingOf({ result: { tabs }, view, evaluate }: BarState, id: string): string | null {
  // This is -1 when no tab lists the column, and then only the current view's columns are
  // searched. Those come first, so their heading wins.
  const shownIn = tabs.findIndex(({ order }) => order?.includes(id));
  const columns = [...view.columns, ...((shownIn >= 0 && evaluate(shownIn)?.columns) || [])];
  const heading = columns.find((column) => column.id === id)?.display_name ?? null;
  // A heading equal to the name is not a custom one: for `formula.total`, "total" gives null,
  // while "Sum" is returned and can be carried over.
  return heading !== null && columnOf(heading) === id ? null : heading;
}

/** The formulas of a base. Whatever names one follows when it is renamed or removed; a new one is shown. */
export function Formulas({ bar, order }: { readonly bar: BarState; readonly order: readonly string[] }) {
  const { active, result, onOps } = bar;
  const stored = result.formula_exprs;
  const [drafts, setDrafts] = useState<readonly string[]>([]);
  const taken = new Set(stored.map(([name]) => name.toLowerCase()));

  const replace = (name: string, next: string | null): BaseEditOp[] => {
    const [id, nextId] = [columnOf(name), next && columnOf(next)];
    const heading = headingOf(bar, id);
    // A custom heading is cleared from the old id on a rename and a removal alike. Only a rename
    // has a next id to give it to.
    const headings: BaseEditOp[] = heading === null ? [] : [{ op: 'displayName', id, value: null }];
    if (heading !== null && nextId !== null) headings.push({ op: 'displayName', id: nextId, value: heading });
    return [...replaceColumn(result.tabs, result.file_filters, id, nextId), ...headings];
  };
  const change = (old: string, name: string, expr: string) => {
    const set: BaseEditOp = { op: 'formulaSet', name, expr };
    // A rename takes out the old entry, stores the new one and redirects what refers to it, all in
    // the same batch.
    return onOps(name === old ? [set] : [{ op: 'formulaRemove', name: old }, set, ...replace(old, name)]);
  };
  const drop = (draft: string) => setDrafts((all) => all.filter((other) => other !== draft));
  const create = (draft: string, name: string, expr: string) => {
    const columns = [...new Set([...order, columnOf(name)])];
    const isWritten = onOps([{ op: 'formulaSet', name, expr }, viewSet(active, 'order', columns)]);
    if (isWritten) drop(draft);
    return isWritten;
  };
  const addDraft = () => {
    // The count is only a first guess. With nothing stored and drafts 1 and 2, dropping the first
    // makes it 2, which is still in use, so the loop goes on to 3.
    let number = stored.length + drafts.length + 1;
    while (taken.has(`formula ${number}`) || drafts.includes(`formula ${number}`)) number++;
    setDrafts([...drafts, `formula ${number}`]);
  };

  return (
    <>
      <h4 class="orvu-base-section">Formulas</h4>
      {stored.length + drafts.length === 0 && (
        <p class="orvu-base-hint">No formulas. A formula is a computed column.</p>
      )}
      {stored.map(([name, expr]) => (
        <FormulaRow
          key={name}
          {...{ name, expr, taken }}
          onCommit={(...typed) => change(name, ...typed)}
          onRemove={() => onOps([{ op: 'formulaRemove', name }, ...replace(name, null)])}
        />
      ))}
      {drafts.map((name) => (
        <FormulaRow
          key={name}
          {...{ name, taken }}
          expr=""
          isDraft
          onCommit={(...typed) => create(name, ...typed)}
          onRemove={() => drop(name)}
        />
      ))}
      <div class="orvu-base-line">
        <TextButton icon="plus" label="Add formula" mods="mod-ghost" onClick={addDraft} />
      </div>
    </>
  );
}
