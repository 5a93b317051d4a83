import { useState } from 'preact/hooks';
import type { BaseEditOp } from '../../bridge/records/bases';
import { TextButton } from '../../shared/controls/TextButton';
import type { BarState } from '../bar/barState';
import { viewSet } from '../baseHost';
import { FormulaRow } from './FormulaRow';

const columnOf = (name: string) => `formula.${name}`;

/** The formulas of a base. The view's columns, `order`, follow when one is added, renamed or removed. */
export function Formulas({ bar, order }: { readonly bar: BarState; readonly order: readonly string[] }) {
  const { active, onOps } = bar;
  const stored = bar.result.formula_exprs;
  const [drafts, setDrafts] = useState<readonly string[]>([]);
  const taken = new Set(stored.map(([name]) => name.toLowerCase()));

  const replaceColumn = (name: string, ...ids: string[]): BaseEditOp[] =>
    order.includes(columnOf(name))
      ? [
          viewSet(
            active,
            'order',
            order.flatMap((id) => (id === columnOf(name) ? ids : id)),
          ),
        ]
      : [];
  const change = (old: string, name: string, expr: string) => {
    const set: BaseEditOp = { op: 'formulaSet', name, expr };
    return onOps(
      name === old ? [set] : [{ op: 'formulaRemove', name: old }, set, ...replaceColumn(old, columnOf(name))],
    );
  };
  const drop = (draft: string) => setDrafts((all) => all.filter((other) => other !== draft));
  const create = (draft: string, name: string, expr: string) => {
    const columns = [...new Set([...order, columnOf(name)])];
    const isWritten = onOps([{ op: 'formulaSet', name, expr }, viewSet(active, 'order', columns)]);
    if (isWritten) drop(draft);
    return isWritten;
  };
  const addDraft = () => {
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
          onRemove={() => onOps([{ op: 'formulaRemove', name }, ...replaceColumn(name)])}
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
